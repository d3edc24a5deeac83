#pragma once
#include <memory>
#include <optional>

#include "core/ai/Logger.hpp"
#include "core/rules/ICribPlayer.hpp"

namespace cribbage {
// Makes any legal move; it plays for whoever can't play at the moment.
class CribPlayerRandom : public ICribPlayer {
 public:
  explicit CribPlayerRandom(std::shared_ptr<ILogger> logger = std::make_shared<EngineBasicLogger>())
      : logger(std::move(logger)) {}
  std::string playerType() const override { return "Random"; }
  int DifficultyLevel() const override { return difficulty; }
  Ptr<Move> GetBestMove(GameBoard& board) override;
  int GetMistake(int, int) override { return 0; }

  int difficulty = 0;
  std::optional<int> PlayerIdOverride;  // decides for this seat instead of the current one

 private:
  static Ptr<Move> GetDiscard(GameBoard& board, int seat);
  std::shared_ptr<ILogger> logger;
};
}
