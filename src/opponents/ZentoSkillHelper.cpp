/*
 * Updates the player's skill rating after a game against a computer player. The opponent's rating
 * comes from a fixed table, the player's from the user data, where it is stored as a JSON array of
 * mean and standard deviation. TrueSkill computes the new rating from both and the result of the
 * game, and it is then saved under the same key. The opponents' ratings themselves don't change.
 */
#include "opponents/ZentoSkillHelper.hpp"

#include "backend/PlayFabManager.hpp"
#include "base/log.hpp"
#include "core/rules/GameBoard.hpp"

namespace cribbage {
static constexpr const char* skillKey = "ZentoSkill";
// Mean and standard deviation by the name that playerType() returns. The names must match exactly:
// a player that isn't listed has no rating, and games against it leave the player's rating as it
// was.
static constexpr std::pair<std::string_view, SkillRating> opponents[] = {
    {"VeryEasy", {14.62, 1.114}},
    {"test", {15.361, 1.083}},
    {"Easy", {17.633, .982}},
    {"Legacy AI 1 level", {23.445, .864}},
    {"Medium", {23.589, .861}},
    {"Legacy AI 2 level", {25.172, .85}},
    {"MediumPlus", {26.167, .849}},
    {"Legacy AI 3 level", {26.931, .851}},
    {"simpleButTries", {27.718, .853}},
    {"Hard", {27.811, .856}},
    {"Legacy AI 4 level", {29.282, .871}},
    {"Legacy AI 5 level", {29.417, .872}},
    {"Legacy AI 6 level", {29.662, .875}},
    {"Expertlike", {29.751, .875}},
};

static std::string TextOf(const SkillRating& rating) {
  return fmt::format("{:.3f} +/- {:.3f}", rating.mean, rating.standardDeviation);
}

std::optional<SkillRating> ZentoSkillHelper::GetAIRating(const GameBoard* board) {
  // A board gets its computer player late, so one without it is a normal case and has no rating.
  if (!board || !board->computerPlayer) return {};
  const auto player = board->computerPlayer->playerType();
  for (auto& [name, rating] : opponents)
    if (name == player) return rating;
  return {};
}

SkillRating ZentoSkillHelper::GetPlayerRating() {
  const auto stored = PlayFabManager::GetUserDataByKey(skillKey);
  std::vector<double> numbers;
  const auto problems = FromText(stored.value_or(""), numbers);
  // Exactly two numbers are accepted: [25.1, 0.9] is a mean of 25.1 with a deviation of 0.9.
  // Anything else, missing data included, gives the default SkillRating.
  if (problems.empty() && numbers.size() == 2) return {numbers[0], numbers[1]};
  LogInfo(
      "[ZentoSkillHelper] Could not retrieve player ZentoSkill rating. Using default fallback: {}, serialized "
      "string = {}",
      problems.empty() ? "not two numbers" : problems[0], stored.value_or(""));
  return {};
}

static void SavePlayerRating(const SkillRating& rating) {
  LogInfo("[ZentoSkillHelper] Saving new rating to playfab: {}", TextOf(rating));
  // The order, mean first, must be the one in which GetPlayerRating reads the array.
  const auto json = ToText(std::array{rating.mean, rating.standardDeviation});
  // Without a login only this device remembers it.
  if (!PlayFabManager::IsClientLoggedIn()) return PlayFabManager::UpdateCachedUserDataEntry(skillKey, json);
  PlayFabManager::SetUserData({{skillKey, json}}, [](bool saved) {
    LogInfo("[ZentoSkillHelper] Rating update saved successfully: {}", saved ? "True" : "False");
  });
}

void ZentoSkillHelper::UpdatePlayerSkill(const GameBoard& board) {
  LogInfo("[ZentoSkillHelper] Updating rating");
  // The table rates computer players, so there is nothing to compare a network opponent with.
  if (board.IsNetworkGame()) return LogInfo("[ZentoSkillHelper] Skip skill update for network game");
  const auto player = GetPlayerRating();
  const auto opponent = GetAIRating(&board);
  if (!opponent)
    return LogError("[ZentoSkillHelper] Either player or ai rating is null cannot continue! player: {}, ai: null",
                    TextOf(player));
  const auto updated = TrueSkill::After(player, *opponent, board.iWon());
  LogInfo("[ZentoSkillHelper] AI rating: {}\nPlayer rating old: {}\nPlayer rating new: {}", TextOf(*opponent),
          TextOf(player), TextOf(updated));
  SavePlayerRating(updated);
}
}
