#include "debug/RequestTournamentButton.hpp"

#include "backend/PlayFabManager.hpp"
#include "tournaments/PlayerTournament.hpp"

namespace cribbage {
REGISTER(UIRequestElements)

void RequestTournamentRow::FirstFrame() {
  _uIRequestElements = Owner().Get<UIRequestElements>();
  _uIRequestElements->checkDataButton->clicked = [this] { CheckSendingData(); };
  _uIRequestElements->sendRequestButton->clicked = [this] { SendRequestData(); };
  _uIRequestElements->sendRequestButton->SetText(Request());
}
bool RequestTournamentRow::CheckProcess() {
  _uIRequestElements->requestMethod->SetText(Request());
  const bool isGood = Parsed(_uIRequestElements->requestData->Text()).has_value();
  isGood ? LogError("{} data is good", Request()) : LogError("BAD DATA {}", Request());
  return isGood;
}
void RequestTournamentRow::SendRequestData() {
  if (!CheckProcess()) return;
  PlayFabManager::TestTournamentRequest(Request(), *Parsed(_uIRequestElements->requestData->Text()),
                                        [](const ExecuteCloudScriptResult* result, const PlayFabError* error) {
                                          if (!error && !result->Error)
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
#define REQUEST_ROW(Row, Argument, script)                  \
  class Row : public RequestTournamentButton<Argument> {    \
    std::string Request() const override { return script; } \
  };                                                        \
  REGISTER(Row)
REQUEST_ROW(ChangePointTournamentButton, PlayerPointTournamentData, "onScoreTournament")
REQUEST_ROW(CreateTurnamentButton, CheckStartTournamentData, "onCreateTournament")
REQUEST_ROW(FinishTournamentButton, FinishTournamentData, "endTournament")
REQUEST_ROW(GetTournamentEntrantsButton, std::string, "onGetTournament")
REQUEST_ROW(GetTournamentRewardButton, RewardTournamentData, "onColletTournamentReward")
REQUEST_ROW(JoinTurnamentButton, CheckJoiTournamentData, "onJoinTournament")
REQUEST_ROW(OnInfoTuranmentButton, Texts, "onInfoTournament")
#undef REQUEST_ROW
}
