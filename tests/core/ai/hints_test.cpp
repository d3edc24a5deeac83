#include "core/ai/BestMoveCardUtil.hpp"
#include "core/ai/CardFormat.hpp"
#include "core/ai/DiscardHandAdditionMethod.hpp"
#include "tests/core/rules/BoardSetup.hpp"

namespace cribbage {
TEST(Hints, TheBestDiscardWeighsHandAndCrib) {
  const DiscardHandAdditionMethod method(std::make_unique<DiscardHandTableShell>());
  const auto hand = Cards("5C,5D,JS,QH,2C,9D");
  DiscardInfo info;
  const auto keep = [&](const DiscardInfo& told) { info = told; };
  using Codes = DiscardHandAdditionMethod::Codes;
  EXPECT_EQ(method.ChoiseCardForDiscardCribDebug(*hand, true, keep), (Codes{"2C", "9D"}));
  EXPECT_EQ(info.bestScoreCount, 1371);
  EXPECT_EQ(info.bestCribCount, 371);
  EXPECT_EQ(info.bestHandCount, 1000);
  EXPECT_EQ(info.debugDiscardDatas.size(), 15u);
  EXPECT_EQ(info.debugDiscardDatas[0].totalAdditionScore, 879);
  EXPECT_EQ(method.ChoiseCardForDiscardCribDebug(*hand, false, keep), (Codes{"QH", "9D"}));
  EXPECT_EQ(info.bestScoreCount, 411);
  EXPECT_THROW(method.ChoiseCardForDiscardCribDebug(*Cards("5C,5D"), true, {}), std::invalid_argument);
}

TEST(Hints, PairsAreNamedByTheirLowerRank) {
  EXPECT_EQ(CardFormat::FormatCardPairId(11, 5), "5J");
  EXPECT_EQ(CardFormat::FormatCardPairId(10, 1), "A10");
}

TEST(Hints, TheBestCardIsTheOneAStrongPlayerLays) {
  auto board = BoardInPlay("KS,8D,AS", "KC,KD");
  Lay(*board, "KS");
  board->currentPlayer = 0, board->discardPile = Cards("7C"), board->currentTotal = 7;
  EXPECT_EQ(BestMoveCardUtil::GetBetCardMove(*board)->Identifier(), "8D");
  board->stage = GameStage::Discard;
  EXPECT_FALSE(BestMoveCardUtil::GetBetCardMove(*board));
}
}
