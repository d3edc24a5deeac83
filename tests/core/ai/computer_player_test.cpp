#include "base/random.hpp"
#include "core/ai/ComputerPlayer.hpp"
#include "core/ai/GameControllerDisplayless.hpp"
#include "core/ai/PeggingScore.hpp"
#include "core/rules/FirstGameBoard.hpp"
#include "core/rules/GameServices.hpp"
#include "core/rules/MugginsGameBoard.hpp"
#include "tests/core/rules/BoardSetup.hpp"

namespace cribbage {
static Ptr<GameBoard> BoardAtDiscard(const char* hand, bool ownCrib) {
  auto board = BoardInPlay(hand, "AC,AD,AS,AH,2C,2D");
  board->stage = GameStage::Discard;
  board->topCard = {};
  board->cribPlayer = ownCrib ? 0 : 1;
  return board;
}

TEST(ComputerPlayer, LevelsStayInRange) {
  EXPECT_EQ(ComputerPlayer(0).DifficultyLevel(), 1);
  EXPECT_EQ(ComputerPlayer(9).playerType(), "Legacy AI 6 level");
}

TEST(ComputerPlayer, LaysAwayWhatItNeedsLeast) {
  struct {
    const char* what;
    int level;
    bool ownCrib;
    const char *hand, *first, *second;
  } rows[] = {
      {"low levels keep fives, tens beside a five and pairs", 1, true, "5C,KD,2S,2H,7C,9D", "7C", "9D"},
      {"level three also keeps neighbours", 3, true, "7C,2S,8D,JH,3S,KC", "JH", "KC"},
      {"four counts what is left", 4, true, "5C,10D,JS,QH,2C,9D", "2C", "9D"},
      {"a five with its only ten-card for the own crib", 6, true, "5C,KD,2S,3H,8C,9D", "5C", "KD"},
      {"a whole pair for the own crib", 6, true, "5C,KD,4S,6H,4C,6D", "4S", "4C"},
      {"seven and eight for the own crib", 6, true, "7C,8D,AS,3H,KC,JD", "7C", "8D"},
      {"six and nine for the own crib", 5, true, "6C,9D,AS,3H,KC,JD", "6C", "9D"},
  };
  for (auto& row : rows) {
    auto board = BoardAtDiscard(row.hand, row.ownCrib);
    const auto move = Cast<DiscardMove>(ComputerPlayer(row.level).GetBestMove(*board));
    ASSERT_TRUE(move) << row.what;
    EXPECT_EQ(move->firstCard->Identifier() + "," + move->secondCard->Identifier(),
              std::string(row.first) + "," + row.second)
        << row.what;
    EXPECT_GE(board->GetHand(0)->IndexOfCard(move->firstCard), 0);
  }
}

TEST(ComputerPlayer, StrongOnesGiveNoFiveToTheOpponent) {
  for (int game = 0; game < 500; ++game) {
    auto board = NewBoard();
    board->gameDeck->Shuffle();
    board->playerHands = {CardCollection::Get(), Cards("AC")};
    for (int i = 0; i < 6; ++i) board->GetHand(0)->Add(board->gameDeck->DealCard());
    board->stage = GameStage::Discard;
    board->cribPlayer = 1;
    const auto move = Cast<DiscardMove>(ComputerPlayer(5).GetBestMove(*board));
    for (int i = 2; i < 6; ++i) {
      const auto& card = board->GetHand(0)->Item(i);
      EXPECT_FALSE(card->rank == 5 && (card == move->firstCard || card == move->secondCard));
    }
  }
}

TEST(ComputerPlayer, ScoresCardsByWhatItKnows) {
  struct {
    const char* what;
    int level;
    const char *pile, *hand, *card;
    int score;
  } rows[] = {
      {"fifteen", 1, "7C", "8D,AS", "8D", 100},
      {"thirty-one", 1, "KC,QC,5C", "6D,AS", "6D", 100},
      {"level one sees no pair", 1, "7C", "7D,AS", "7D", 0},
      {"a pair", 2, "7C", "7D,AS", "7D", 100},
      {"a total that a ten-card completes", 2, "", "5D,AS", "5D", -100},
      {"a run", 4, "3C,4C", "5D,AS", "5D", 150},
      {"no run below four", 3, "3C,4C", "5D,AS", "5D", 0},
      {"the last points before thirty-one", 4, "KC,QC", "9D,AS", "9D", 10},
      {"leads a four", 6, "", "4D,AS", "4D", 100},
      {"leads no five", 6, "", "5D,AS", "5D", -100},
      {"leads from a pair", 5, "", "9D,9S", "9D", 100},
      {"a single ace", 6, "", "9D,AS", "AS", 50},
      {"two aces", 6, "", "AD,AS", "AS", 0},
      {"a fourth of a kind", 6, "3C,3D,3H", "3S,AS", "3S", 1200},
      {"a trap of a run", 6, "5C", "4D,KS", "4D", -300},
      {"a neighbour of the last card", 5, "KC,9C", "8D,AS", "8D", -50},
  };
  for (auto& row : rows) {
    auto board = BoardInPlay(row.hand, "KC,KD");
    board->discardPile = Cards(row.pile);
    for (auto& card : *board->discardPile) board->currentTotal += card->Value();
    EXPECT_EQ(PeggingScore(*board, row.level).Of(*board->GetHand(0)->GetCard(row.card)), row.score) << row.what;
  }
}

TEST(ComputerPlayer, ForgetsOneCombinationOfACountAtMost) {
  const int expected[] = {0, 2000, 1500, 1000, 500, 300};
  for (int level = 1; level <= 5; ++level) {
    ComputerPlayer player(level);
    int forgotten = 0;
    for (int i = 0; i < 10000; ++i) forgotten += player.GetMistake(2, 0) == 2;
    EXPECT_NEAR(forgotten, expected[level], 150) << level;
    for (int i = 0; i < 100; ++i) EXPECT_EQ(player.GetMistake(2, 2), 0);
  }
  int small = 0;
  for (int i = 0; i < 10000; ++i) {
    EXPECT_EQ(ComputerPlayer(6).GetMistake(2, 0), 0);
    small += ComputerPlayer(6).GetMistake(1, 0);
  }
  EXPECT_NEAR(small, 100, 40);
}

// The player counted `entered` for a hand worth eight, and the computer may take the rest.
static Ptr<GameBoard> BoardAtMug(int entered) {
  auto board = BoardInPlay("5C,JD,JS,AH", "AC,2D,6S,8H", "5H", GameMode::Muggins);
  board->stage = GameStage::CountCards;
  auto count = board->CountCards(0, false);
  count->points = entered;
  count->Autocount = false;
  board->ApplyMove(count);
  return board;
}

TEST(ComputerPlayer, MugsTheMoreTheMoreWasMissed) {
  const int worth = BoardAtMug(0)->countMove->TotalPoints();
  struct {
    int level, missed;
    double share;
  } rows[] = {{6, 0, 0}, {6, 1, .75}, {6, 2, 1}, {2, 1, .25}, {2, 3, .5}};
  for (auto& row : rows) {
    auto board = BoardAtMug(worth - row.missed);
    ASSERT_EQ(board->stage, GameStage::MugHand);
    ComputerPlayerMuggins player(row.level);
    int mugs = 0;
    for (int i = 0; i < 4000; ++i) mugs += player.GetBestMove(*board)->type == MoveType::Mug;
    EXPECT_NEAR(mugs / 4000., row.share, .04) << row.level << " " << row.missed;
  }
}

TEST(ComputerPlayer, FollowsTheScriptOfTheGuidedGame) {
  struct Guided : GameServices {
    bool IsGuidedTutorial() override { return true; }
    bool IsTutorialFinished() override { return false; }
  } guided;
  SetServices(&guided);
  auto board = New<FirstGameBoard>(GameConfiguration(GameMode::Classic));
  board->ApplyMove(board->GetDealMove());
  ASSERT_EQ(board->currentPlayer, 1);
  ComputerPlayer player(3);
  const auto discard = Cast<DiscardMove>(player.GetBestMove(*board));
  EXPECT_EQ(discard->firstCard->Identifier() + discard->secondCard->Identifier(), "AD4C");
  board->ApplyMove(discard);
  auto& own = *board->GetHand(0);
  board->ApplyMove(board->GetDiscardMove(own.Item(4), own.Item(5)));
  board->ApplyMove(board->GetCutDeckMove());
  ASSERT_EQ(board->currentPlayer, 1);
  board->ApplyMove(player.GetBestMove(*board));
  EXPECT_EQ(board->discardPile->StringRepresentation(), "8C");
  EXPECT_EQ(board->GetHand(1)->CardInHand(), 3);
  SetServices(nullptr);
}

TEST(ComputerPlayer, GamesOfEveryModeEnd) {
  for (GameMode mode : {GameMode::Classic, GameMode::Muggins, GameMode::Shotgun})
    for (int game = 0; game < 50; ++game) {
      auto board = GameBoard::BoardWithConfiguration(
          GameConfiguration(mode, {{0, PlayerType::AI, "First"}, {1, PlayerType::AI, "Second"}}));
      const std::array<Ptr<ICribPlayer>, 2> players = {New<ComputerPlayer>(game % 6 + 1),
                                                       New<ComputerPlayerMuggins>(6)};
      EXPECT_TRUE(GameControllerDisplayless::Play(*board, players)) << Name(mode);
      EXPECT_EQ(std::ranges::count_if(board->currentScores, [](int score) { return score > 120; }), 1);
    }
}
}
