#pragma once
#include "core/rules/GameServices.hpp"

namespace cribbage {
// Connects the rules to the services of the running application.
class AppGameServices : public GameServices {
 public:
  static void Install();

  bool CardSorting() override;
  int TutorialGame29HandRound() override;
  int TutorialGameStartScoreCount(int defaultValue) override;
  bool TutorialGoldenHandDealEnabled() override;
  bool IsGuidedTutorial() override;
  bool IsTutorialFinished() override;
  int& TutorialOpponentStep() override;
  bool LocalFlag(std::string_view name) override;
  void SetLocalFlag(std::string_view name, bool value) override;
  Json LocalValue(std::string_view name) override;
  void SetLocalValue(std::string_view name, Json value) override;
  GamePayout Payout(int difficulty) override;
  int64_t Level() override;
  int64_t AwardedXP() override;
  double ExpMultiplier() override;
  int ActiveExperiencePerks() override;
  int64_t ClubExperienceBonus(int64_t experience) override;
  std::vector<int> ItemsUnlockedAtLevel(int64_t level) override;
  std::string Text(std::string_view key) override;
  void OverrideScores(GameBoard& board) override;

  void PlayerScored(const GameBoard& board, int score) override;
  void RecordRound(const RoundRecord& round) override;
  void BestHandCounted(const CountMove& move) override;
  void RecordGameStatistics(const GameBoard& board) override;
  void LogScoreActions(const ScoreActionStats& actions, const GameBoard& board) override;
  bool AddExperience(int64_t points) override;
  void SetLastGameState(bool won) override;
  void UpdatePlayerSkill(const GameBoard& board) override;
  void FillPiggyBank(const GameBoard& board) override;
  void TrackDeviatedMoves(const GameBoard& board) override;
  void LogCompletedFirstDiscard() override;
  void LogCompletedFirstRound() override;
  void LogCompletedFirstGame(const GameBoard& board) override;

  void Post(const GameBoard& board, std::string_view name, Saved& data) override;
  void SaveGame(GameBoard& board) override;

 protected:
  bool HearsGamePlay() override;
  void WriteGamePlay(const std::string& text) override;
};
}
