#include "tools/online_cheat.hpp"

#include "multiplayer/MultiplayerEvents.hpp"
#include "services/relay/words.hpp"

namespace cribbage {
using services::RelayWord;
using enum OnlineDeceit;
static const std::string kNonsense{char(EventCode::FullGameState), '3', 'n', 'o'};

static bool Is(const std::string& message, RelayWord word) { return message[0] == char(word); }

// On his own board he is about to win, and the other one has nothing.
std::string OnlineCheat::OtherState(const std::string& message) {
  if (deceit != SaysHeWins) return char(RelayWord::Event) + kNonsense;
  hasLied = true;
  const auto state = EventReader::GameState(*services::UnpackedValue(std::string_view(message).substr(2)));
  for (auto& score : state->Board->currentScores) score = 0;
  state->Board->currentScores[size_t(state->Board->MyPlayerId())] = 120;
  return message.substr(0, 2) + services::Packed(DataCollector::GameState(*state).Data);
}
OnlineCheat::Messages OnlineCheat::InsteadOf(const std::string& message) {
  if (Is(message, RelayWord::Login)) login = message;
  if (Is(message, RelayWord::CreateRoom) || Is(message, RelayWord::JoinRoom))
    room = char(RelayWord::JoinRoom) + message.substr(1);
  if (!Is(message, RelayWord::Event)) return {message};
  if (message[1] == char(EventCode::FullGameState)) {
    if (deceit == SaysNothing) return {};
    if (deceit == SaysNonsense || deceit == SaysHeWins) return {OtherState(message)};
  }
  if (deceit != RepeatsItself) return {message};
  events.push_back(message);
  auto again = events[size_t(luck.Range(0, int(events.size())))];
  if (luck.Range(0, 2)) again[size_t(luck.Range(2, int(again.size())))] = char(luck.Range(32, 127));
  return {message, again};
}
OnlineCheat::Messages OnlineCheat::AnswerTo(const std::string& message) const {
  const bool runs = (deceit == RunsAway || deceit == RunsAwayLying) && Is(message, RelayWord::PlayerLeft);
  if (!runs) return {};
  const auto farewell = char(RelayWord::Farewell) + kNonsense, leave = char(RelayWord::LeaveRoom) + std::string("{}");
  return deceit == RunsAway ? Messages{leave} : Messages{farewell, leave};
}

int OnlineCheat::Returns(double now) const {
  if (deceit != AsksAgain && deceit != ComesAgain) return 0;
  return int(now) % 10 ? 2 : 8;
}
OnlineCheat::Messages OnlineCheat::Return() const {
  return deceit == ComesAgain ? Messages{login, room} : Messages{room};
}
}
