#include "robot/SecretSearch.hpp"

#include <regex>

#include "app/AppController.hpp"
#include "app/logs/EventLogs.hpp"
#include "app/logs/LogicLog.hpp"
#include "backend/AuthorizationManager.hpp"
#include "backend/PlayFabClient.hpp"
#include "backend/PlayFabManager.hpp"
#include "base/temporary_folder.hpp"
#include "cloud/sdk/UserProperties.hpp"
#include "debug/DebugConsole.hpp"
#include "debug/DebugListener.hpp"
#include "engine/childrun.hpp"
#include "robot/ConsoleTrial.hpp"
#include "store/PurchaseManager.hpp"

namespace cribbage {
namespace {
class Search : engine::Living {
 public:
  explicit Search(const std::filesystem::path& data)
      : somebody({"--data", data, "--login", "Ann", "--pay", "accept", "--video", "none"}, 1 / 30.) {
    Log::SetListener([this](LogKind, const std::string& line) { told["the terminal"] += line + '\n'; });
    somebody.acts = [this] {
      return somebody.PressOneOf({"FBLoginCompletionDialog/Done", "PurchaseSuccessDialog/Done"});
    };
    somebody.GoUntil(
        [] { return AppController::State() == ApplicationState::MainMenu && PlayFabManager::IsLoggedIn(); });
  }

  std::vector<std::string> Run() {
    Know("the session's ticket", PlayFabClient::SessionTicket());  // a link may bring another one
    Know("the pass to the tables", PlayFabClient::RelayPass());
    LinkAndPay();
    ReadLogs();
    for (auto& page : ConsoleTrial::Pages()) ReadPage(page);
    Know("the id that alone logs in", AuthorizationManager::CustomID());
    Know("the session's ticket", PlayFabClient::SessionTicket());
    Know("the installation", UserProperties::InstallationId());
    std::vector<std::string> found;
    for (auto& [where, text] : told) {
      for (auto& [secret, what] : secrets)
        if (text.find(secret) != text.npos) found.push_back(where + " tells " + what + Around(text, text.find(secret)));
      static const std::regex address(R"([\w.]+@[\w]+\.\w+)");
      if (std::smatch match; std::regex_search(text, match, address))
        found.push_back(where + " tells the address " + match.str() + Around(text, size_t(match.position())));
    }
    return found;
  }

 private:
  void LinkAndPay() {
    auto isPaid = std::make_shared<bool>(false), isLinked = std::make_shared<bool>(false);
    const auto purchases = PurchaseManager::OnPurchaseComplete.Subscribe([=, this](auto*, const Json& receipt) {
      for (auto* part : {"receipt", "signature"}) Know("a receipt", receipt.value(part, ""));
      *isPaid = true;
    });
    AuthorizationManager::Instance().LoginToFacebook([isLinked](auto& result) {
      if (result.state != EnumAuthorizationResultState::success) throw std::runtime_error("no link: " + result.error);
      *isLinked = true;
    });
    somebody.GoUntil([isLinked] { return *isLinked; });
    PurchaseManager::MakeInAppPurchase("new.kv.coins.tiny", "Debug", "Debug", {});
    somebody.GoUntil([isPaid] { return *isPaid; });
    somebody.robot.Wait(3);
  }
  void ReadPage(const std::string& page) {
    DebugConsole::Show(page);
    somebody.robot.Wait(.5);
    const engine::Ref<DebugConsole> console(engine::TheWorld().FindFirst<DebugConsole>());
    for (auto* label : console->Owner().GetAllInChildren<Label>()) told["the page " + page] += label->text + '\n';
    console->Dismiss();
    somebody.robot.Wait(.1);
  }
  void ReadLogs() {
    told["the program's log"] = DebugListener::Console();
    for (auto& [name, type] : NamesOf(EnumFeatureType{}).Members())
      for (auto& part : LogicLogManager::Instance().GetLogByType(EnumFeatureType(type)))
        told["the log " + name] += part;
    for (auto& [name, type] : NamesOf(EnumAnalyticType{}).Members())
      told["the events " + name] = AnalyticsLogManager::Instance().GetLogByType(EnumAnalyticType(type));
  }
  void Know(const std::string& what, const std::string& secret) {
    if (secret.size() < 6) throw std::runtime_error("there is no secret to look for: " + what);
    secrets[secret] = what;
  }
  static std::string Around(const std::string& text, size_t at) {
    const size_t from = text.rfind(char(10), at) + 1;
    return ": .." + text.substr(from, at - from) + "..";
  }

  std::map<std::string, std::string> secrets, told;
  Visitor somebody;
};
}

std::vector<std::string> FindSecrets(const std::filesystem::path& tester) {
  const TemporaryFolder folder;
  std::filesystem::copy(tester, folder.path / "data", std::filesystem::copy_options::recursive);
  std::vector<std::string> found;
  FromText(engine::ChildRun([&] { return ToText(Search(folder.path / "data").Run()); }).Result(), found);
  return found;
}
}
