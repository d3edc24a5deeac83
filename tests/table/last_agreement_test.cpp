#include "table/online/LastAgreement.hpp"

#include <gtest/gtest.h>

#include "base/random.hpp"
#include "core/ai/CribPlayerRandom.hpp"

namespace cribbage {
TEST(LastAgreement, TellsWhatAGameCanHaveBecome) {
  Rng().Seed(4);
  const auto board =
      GameBoard::BoardWithConfiguration(GameConfiguration::DefaultForMultiplayer(GameMode::Multiplayer, true));
  const auto random = New<CribPlayerRandom>();
  while (board->stage != GameStage::PlayCards) {
    random->PlayerIdOverride = board->GetHand(0)->Count() > 4 ? 0 : 1;
    if (board->stage == GameStage::Initial) random->PlayerIdOverride = int(board->initialCutMoves.size());
    const auto move = random->GetBestMove(*board);
    if (move->type == MoveType::Discard || move->type == MoveType::Cut) move->player = *random->PlayerIdOverride;
    board->ApplyMove(move);
  }
  board->currentScores = {40, 50};
  LastAgreement agreement;
  agreement.Set(*board, 0);

  struct Row {
    const char* name;
    std::function<void(GameBoard&)> change;
    int seconds;
    bool can;
  };
  const auto score = [](int seat, int points) {
    return [=](GameBoard& game) { game.currentScores[size_t(seat)] += points; };
  };
  const auto give = [](int winner) { return [=](GameBoard& game) { game.isForfeit = true, game.winner = winner; }; };
  const auto counted = [](int points) {
    return [=](GameBoard& game) { game.countMoves.push_back(New<CountMove>(0)), game.countMoves[0]->points = points; };
  };
  const Row rows[] = {
      {"the same", [](GameBoard&) {}, 3, true},
      {"a good hand was counted", score(1, 24), 3, true},
      {"we have lost a point", score(0, -1), 3, false},
      {"they are home at once", score(1, 71), 3, false},
      {"they are home after a long while", score(1, 71), 60, true},
      {"an earlier round", [](GameBoard& game) { --game.currentRound; }, 3, false},
      {"the next round", [](GameBoard& game) { ++game.currentRound; }, 10, true},
      {"rounds in no time", [](GameBoard& game) { game.currentRound += 4; }, 10, false},
      {"other cards", [](GameBoard& game) { game.playerHands[0] = game.playerHands[1]; }, 3, false},
      {"we have given up at once", give(1), 3, false},
      {"we have missed our turns", give(1), 50, true},
      {"they have given up", give(0), 3, true},
      {"we have counted more than we have", counted(900), 3, false},
      {"we have counted less than nothing", counted(-900), 3, false},
      {"our hands have brought more than we have", [](GameBoard& game) { game.totalHandScores[0] = 900; }, 3, false},
      {"our cribs have cost us points", [](GameBoard& game) { game.totalCribScores[0] = -900; }, 3, false},
  };
  for (auto& row : rows) {
    Ptr<GameBoard> later;
    FromText(ToText(board), later);
    ASSERT_TRUE(later);
    row.change(*later);
    EXPECT_EQ(agreement.CanLeadTo(*later, 0, row.seconds), row.can) << row.name;
  }
}
}
