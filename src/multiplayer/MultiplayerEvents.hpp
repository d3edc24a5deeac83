#pragma once
#include "core/rules/GameBoard.hpp"
#include "multiplayer/MoveTimerState.hpp"
#include "services/relay/words.hpp"

namespace cribbage {
// Games that say what follows in another way don't meet: it grows with each such change, also of the rules.
inline constexpr int kTableVersion = 1;

// What the two devices of an online game tell each other. The numbers are sent: never renumber.
ENUMERATION(EventCode, Registered, SendGameDeck, Move, PlayerCardSelect, StartGame, MultiplayerGameModeChange,
            GameSummaryScreenReached, FullGameState)

struct EventSendData {
  cribbage::EventCode EventCode;
  services::RelayValue Data{};
};

// The whole game, for a player who comes back.
struct MultiplayerGameStateContainer {
  Ptr<GameBoard> Board;
  MoveTimerState TimerState;
  void Fields(Archive& a) { a("Board", Board), a("TimerState", TimerState); }
};

// How each event is written.
struct DataCollector {
  static EventSendData GameDeck(const GameBoard& board);
  static std::optional<EventSendData> Move(const cribbage::Move& move);  // none for a kind that is never sent
  static EventSendData GameState(const MultiplayerGameStateContainer& state);
};

// And how it is read: none, or null, for what can't be played with.
struct EventReader {
  static Ptr<CardCollection> GameDeck(const services::RelayValue& data);
  static Ptr<cribbage::Move> Move(const services::RelayValue& data);
  static std::optional<MultiplayerGameStateContainer> GameState(const services::RelayValue& data);
};
}
