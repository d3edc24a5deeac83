#include "services/analytics/local_analytics.hpp"

#include <unicode/ucurr.h>

#include <algorithm>
#include <cmath>

#include "base/guid.hpp"
#include "engine/preferences.hpp"
#include "engine/world.hpp"
#include "services/analytics/apps_flyer.hpp"
#include "services/analytics/delta_dna.hpp"
#include "services/analytics/event_journal.hpp"
#include "services/analytics/facebook_events.hpp"
#include "services/analytics/firebase.hpp"

namespace services {
std::map<std::string, LocalAnalytics::Faults> LocalAnalytics::faults;
std::string LocalAnalytics::campaign;

void LocalAnalytics::Disturb(const std::string& serviceAndFault) {
  static const std::map<std::string, Faults> known{
      {"slow", {.readyAfter = 5}}, {"silent", {.readyAfter = Never}}, {"failing", {.throwsEvery = 3}}};
  const auto colon = serviceAndFault.find(':');
  const auto service = serviceAndFault.substr(0, colon);
  const auto fault = known.find(colon == std::string::npos ? "" : serviceAndFault.substr(colon + 1));
  if (fault == known.end() || std::ranges::find(services, service) == std::end(services))
    throw std::invalid_argument("no such disturbance: " + serviceAndFault);
  faults[service] = fault->second;
}

namespace {
// What all four have in common.
class LocalService {
 public:
  explicit LocalService(std::string name) : name(std::move(name)) {}
  bool IsReady() const { return engine::TheClock().Real() >= started + OwnFaults().readyAfter; }
  void Begin() { started = engine::TheClock().Real(); }
  void MayBreakDown() {
    if (const int every = OwnFaults().throwsEvery; every && ++calls % every == 0)
      throw std::runtime_error(name + " broke down");
  }
  void Record(const std::string& event, std::optional<float> value, Json parameters) {
    MayBreakDown();
    TheEventJournal().Add(name, event, value, std::move(parameters));
  }

 private:
  LocalAnalytics::Faults OwnFaults() const {
    const auto own = LocalAnalytics::faults.find(name);
    return own == LocalAnalytics::faults.end() ? LocalAnalytics::Faults{} : own->second;
  }
  const std::string name;
  double started = 0;
  int calls = 0;
};

class LocalFacebookEvents final : public FacebookEvents {
 public:
  bool IsInitialized() const override { return service.IsReady(); }
  void LogAppEvent(const std::string& name, std::optional<float> valueToSum, const Json& parameters) override {
    service.Record(name, valueToSum, parameters);
  }
  void LogPurchase(Money amount, const std::string& currency, const Json& parameters) override {
    Json all = {{"amount", amount.Text()}, {"currency", currency}};
    all.update(parameters);
    service.Record("purchase", {}, std::move(all));
  }

 private:
  LocalService service{"Facebook"};
};

class LocalAppsFlyer final : public AppsFlyer {
 public:
  std::string GetIdentifier() override {
    constexpr auto kept = "AppsFlyer.identifier";
    if (!engine::Preferences::Has(kept)) engine::Preferences::Set(kept, NewGuid());
    return engine::Preferences::Text(kept);
  }
  void Initialize(const std::string&, const std::string&) override {}
  void SetCustomerUserId(const std::string&) override {}
  void SetIsDebug(bool) override {}
  void Start() override { service.Begin(); }
  void RequestConversionData() override { engine::SharedHost().StartRoutine(TellConversion(this)); }
  void SendEvent(const std::string& name, const Json& parameters) override { service.Record(name, {}, parameters); }

  void SetInviteLinkTemplate(const std::string& id) override { inviteTemplate = id; }
  void GenerateInviteLink(const Json& parameters, Answer generated, Answer failed) override;
  const Json& DeepLinkParameters() override { return deepLink; }
  void ClearDeepLinkParameters() override { deepLink = {}; }
  void Open(std::string_view link);

 private:
  static engine::Routine TellConversion(LocalAppsFlyer* self) {
    co_await engine::Until([self] { return self->service.IsReady(); });
    const auto& campaign = LocalAnalytics::campaign;
    self->conversionDataReceived.Raise(
        campaign.empty() ? Json{{"af_status", "Organic"}}
                         : Json{{"af_status", "Non-organic"}, {"media_source", campaign}, {"campaign", campaign}});
  }
  LocalService service{"AppsFlyer"};
  std::string inviteTemplate;
  Json deepLink;
};

// Parameters travel as they do in a web address.
std::string Escaped(std::string_view text) {
  std::string escaped;
  for (const char c : text)
    if (std::isalnum(uint8_t(c)) || c == '_' || c == '-' || c == '.')
      escaped += c;
    else
      escaped += fmt::format("%{:02X}", uint8_t(c));
  return escaped;
}
std::string Unescaped(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    unsigned code = 0;
    if (text[i] == '%' && std::sscanf(std::string(text.substr(i + 1, 2)).c_str(), "%2x", &code) == 1)
      plain += char(code), i += 2;
    else
      plain += text[i];
  }
  return plain;
}
void LocalAppsFlyer::GenerateInviteLink(const Json& parameters, Answer generated, Answer failed) {
  engine::PostToMain([this, parameters, generated = std::move(generated), failed = std::move(failed)] {
    if (!service.IsReady()) return failed("no connection");
    auto link = "https://invite.cribbage.example/" + Escaped(inviteTemplate) + "?";
    for (auto& [key, value] : parameters.items()) link += Escaped(key) + "=" + Escaped(value.get<std::string>()) + "&";
    link.pop_back();
    generated(link);
  });
}
void LocalAppsFlyer::Open(std::string_view link) {
  deepLink = Json::object();
  for (size_t at = link.find('?'); at != link.npos;) {
    const size_t next = link.find('&', ++at), equals = link.find('=', at);
    const auto pair = link.substr(at, next == link.npos ? next : next - at);
    if (equals < at + pair.size())
      deepLink[Unescaped(pair.substr(0, equals - at))] = Unescaped(pair.substr(equals - at + 1));
    at = next;
  }
  deepLinkReceived.Raise(deepLink);
}

class LocalDeltaDna final : public DeltaDna {
 public:
  void Start(const DeltaDnaConfiguration&, const std::string&) override {}
  void Upload() override { service.Begin(); }
  bool IsUploading() const override { return !service.IsReady(); }
  void RequestSessionConfiguration() override {}
  // The segments of a new player are ready at the third question.
  void RequestEngagement(const std::string& decisionPoint, Engagement answer) override {
    const bool ready = ++questions[decisionPoint] >= 3;
    engine::PostToMain([answer = std::move(answer), ready] { answer({{"initializationFinished", ready}}); });
  }
  void RecordEvent(const std::string& name, const Json& parameters) override { service.Record(name, {}, parameters); }
  void RecordTransaction(const DeltaDnaTransaction& transaction) override {
    Json all = ToJson(transaction, JsonForm{.brief = true});
    all.update(transaction.parameters);
    service.Record("transaction", {}, std::move(all));
  }
  DeltaDnaProduct::RealCurrency Convert(const std::string& currency, Money price) const override {
    UErrorCode error = U_ZERO_ERROR;
    const std::u16string code(currency.begin(), currency.end());
    const int digits = ucurr_getDefaultFractionDigits(code.c_str(), &error);
    return {currency, std::llround(price.Real() * std::pow(10, U_FAILURE(error) ? 2 : digits))};
  }

 private:
  LocalService service{"DeltaDNA"};
  std::map<std::string, int> questions;
};

class LocalFirebase final : public Firebase {
 public:
  engine::Task<FirebaseStatus> CheckAndFixDependencies() override {
    service.Begin();
    return Check(this);
  }
  void SetAnalyticsCollectionEnabled(bool) override {}
  void LogEvent(const std::string& name, const std::vector<FirebaseParameter>& parameters) override {
    Json all = Json::object();
    for (auto& parameter : parameters) std::visit([&](auto& value) { all[parameter.name] = value; }, parameter.value);
    service.Record(name, {}, std::move(all));
  }

 private:
  static engine::Task<FirebaseStatus> Check(LocalFirebase* self) {
    co_await engine::Until([self] { return self->service.IsReady(); });
    self->service.MayBreakDown();
    co_return FirebaseStatus::Available;
  }
  LocalService service{"Firebase"};
};

template <class Service>
Service& Local() {
  static auto& service = *new Service;
  return service;
}
}

FacebookEvents& TheFacebookEvents() { return Local<LocalFacebookEvents>(); }
AppsFlyer& TheAppsFlyer() { return Local<LocalAppsFlyer>(); }
DeltaDna& TheDeltaDna() { return Local<LocalDeltaDna>(); }
Firebase& TheFirebase() { return Local<LocalFirebase>(); }
void LocalAnalytics::Open(std::string_view link) { Local<LocalAppsFlyer>().Open(link); }
}
