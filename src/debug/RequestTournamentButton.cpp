#include "debug/RequestTournamentButton.hpp"

#include "app/logs/LogicLog.hpp"
#include "backend/PlayFabManager.hpp"
#include "tournaments/PlayerTournament.hpp"

namespace cribbage {
REGISTER(UIRequestElements)

void RequestTournamentRow::FirstFrame() {
  _uIRequestElements = Owner().Get<UIRequestElements>();
  _uIRequestElements->checkDataButton->clicked = [this] { CheckSendingData(); };
  _uIRequestElements->sendRequestButton->clicked = [this] { SendRequestData(); };
  _uIRequestElements->sendRequestButton->SetText(Request());
  _uIRequestElements->requestData->SetText(Example());
}
bool RequestTournamentRow::CheckProcess() {
  _uIRequestElements->requestMethod->SetText(Request());
  const bool isGood = Parsed(_uIRequestElements->requestData->Text()).has_value();
  isGood ? LogError("{} data is good", Request()) : LogError("BAD DATA {}", Request());
  return isGood;
}
void RequestTournamentRow::SendRequestData() {
  if (!CheckProcess()) return;
  PlayFabManager::TestTournamentRequest(
      Request(), *Parsed(_uIRequestElements->requestData->Text()),
      [name = Request()](const ExecuteCloudScriptResult* result, const PlayFabError* error) {
        const auto& log = TournamentLogCommand::Instance();
        if (error || result->Error) return log.RequestError(name, error ? error->ErrorMessage : result->Error->Message);
        log.RequestResponse(name, result->FunctionResult);
        PlayerTournament::LoadAgain();  // the game doesn't know of it yet
      });
}

namespace {
using Texts = std::map<std::string, std::string>;
struct PlayerPointTournamentData {
  int score = 0;
  void Fields(Archive& a) { a("score", score); }
};
struct CheckStartTournamentData {
  std::string ab, name;
  std::map<std::string, int> start;
  int duration = 0, size = 0;
  std::vector<std::string> rewards;
  std::map<std::string, Texts> segments;
  void Fields(Archive& a) {
    a("ab", ab), a("name", name), a("start", start), a("duration", duration), a("size", size);
    a("rewards", rewards), a("segments", segments);
  }
};
struct FinishTournamentData {
  std::string ab;
  void Fields(Archive& a) { a("ab", ab); }
};
struct RewardTournamentData : FinishTournamentData {};
struct CheckJoiTournamentData {
  std::string ab;
  Texts info;
  void Fields(Archive& a) { a("ab", ab), a("info", info); }
};
}
#define REQUEST_ROW(Row, Argument, script, example)          \
  class Row : public RequestTournamentButton<Argument> {     \
    std::string Request() const override { return script; }  \
    std::string Example() const override { return example; } \
  };                                                         \
  REGISTER(Row)
REQUEST_ROW(ChangePointTournamentButton, PlayerPointTournamentData, "onScoreTournament", R"({"score": 50})")
REQUEST_ROW(CreateTurnamentButton, CheckStartTournamentData, "onCreateTournament",
            R"({"ab": "Weekend", "start": {"hours": 20}})")
REQUEST_ROW(FinishTournamentButton, FinishTournamentData, "endTournament", R"({"ab": "Weekend"})")
REQUEST_ROW(GetTournamentEntrantsButton, std::string, "onGetTournament", R"("")")
REQUEST_ROW(GetTournamentRewardButton, RewardTournamentData, "onColletTournamentReward", R"({"ab": "Weekend"})")
REQUEST_ROW(JoinTurnamentButton, CheckJoiTournamentData, "onJoinTournament", R"({"ab": "Weekend"})")
REQUEST_ROW(OnInfoTuranmentButton, Texts, "onInfoTournament", R"({"name": "Tester"})")
#undef REQUEST_ROW
}
