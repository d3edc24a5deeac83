#pragma once
#include "core/rules/ClassicGameBoard.hpp"

namespace cribbage {
// The player's first game, which teaches the rules with prepared hands.
class FirstGameBoard : public ClassicGameBoard {
 public:
  static constexpr const char* guidedOpponentCard = "8C,5S,6S,8S,AD,4C";  // the computer's first hand

  FirstGameBoard() = default;
  explicit FirstGameBoard(const GameConfiguration& config);
  Ptr<DealMove> GetDealMove(Ptr<CardCollection> dealDeck = {}) override;
  Ptr<CardMove> GetCutDeckMove() override;
  using GameBoard::GetCutDeckMove;

  void SetExperienced(bool experiencedPlayer);
  bool IsExperienced() const { return properties.isExperienced; }
  // One text for each deal: four cards to keep, two for the crib, the starter. Empty: dealt at random.
  std::vector<std::string> FixedHandCardList() const;
  bool HasNextFixedHand() const;
  bool AmIBehind() const;
  bool ShouldShowCustomHand() const;
  bool EnableFirstGameGoldenHand() const;

 protected:
  void ApplyMoveInternal(Move& move) override;
  Ptr<GameOverStatistics> CreateGameStatistics() override;
  bool ReportsMoves() const override { return false; }

 private:
  Ptr<CardCollection> GetNextFixedHand(CardCollection& deck);
  Ptr<CardCollection> GetFTUEGoldenHand(CardCollection& deck);
};
}
