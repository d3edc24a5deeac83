#pragma once
#include "app/GameNotificationMove.hpp"
#include "app/records/ActionProgressData.hpp"

namespace cribbage {
ENUMERATION(EmojiTriggerType, Unknown, WinGame, EarnRoundPoints, EarnMovePoints, ScoreAction, Go31, Overtake, Trap789)

// What the opponent reacts to, as the experiment describes it.
struct EmojiTriggerDescription {
  std::string Type, Extra;
  bool IsNegative = false;  // happy about the player's luck
  float Probability = 0;
  EmojiTriggerType TypeEnum() const;
  void Fields(Archive& a);
};

// Watches the moves of a game for one kind of event.
class EmojiTrigger {
 public:
  using Handler = std::function<void(bool isTriggerredByPlayer, bool needsDelay)>;
  virtual ~EmojiTrigger() = default;
  // Null, with a line in the log, for what can't be understood.
  static std::unique_ptr<EmojiTrigger> Create(const EmojiTriggerDescription& description, Handler handler);
  virtual void OnMove(const GameBoard& board, const Move& move) = 0;
  virtual void OnRoundEnded() {}

  explicit EmojiTrigger(Handler handler) : handler(std::move(handler)) {}

 protected:
  void Fire(const GameBoard& board, const Move& move);  // late for a crib, which is counted at leisure
  const Handler handler;
};
}
