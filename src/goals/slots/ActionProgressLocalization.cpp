#include "goals/slots/ActionProgressLocalization.hpp"

namespace cribbage {
const char* ActionProgressLocalization::GetScoreLocalization(ScoreAction action) {
  static constexpr const char* names[] = {
      "",        "Nob",           "15s",       "31s",       "Last Cards", "GO",        "Pairs",   "Triples",
      "Quads",   "Straights",     "Straights", "Straights", "Straights",  "Straights", "Flush 4", "Flush 4 in Crib",
      "Flush 5", "Point Doublers"};
  return size_t(action) < std::size(names) ? names[size_t(action)] : "";
}

namespace {
constexpr auto GOAL_COLOR = "orange", GAME_MODE = "[game_mode]", MOVE_TYPE = "[move_type]",
               SCORE_ACTION = "[score_action]", GOALS = "[n]", STRAIGHT_WORD = "Straights";

std::string ReplaceAll(std::string text, std::string_view key, const std::string& by) {
  for (size_t at = 0; (at = text.find(key, at)) != text.npos; at += by.size()) text.replace(at, key.size(), by);
  return text;
}
std::string ReplayTextModifier(const std::string& text, std::string replace, const std::string& formatText,
                               std::string_view key, std::string_view color = {}) {
  if (!color.empty()) replace = fmt::format("<color={}>{}</color>", color, replace);
  return ReplaceAll(text, key, replace.empty() ? "" : ReplaceAll(formatText, key, replace));
}

std::string ModeWord(GameMode mode) {
  static constexpr const char* names[] = {"Classic",    "Muggins",           "Shotgun", "Three Player",
                                          "Black Hole", "Captains Cribbage", "Lowball"};
  return size_t(mode) < std::size(names) ? names[size_t(mode)] : "";
}
std::string PartWord(EnumMoveType type) {
  static constexpr const char* names[] = {"", "play", "crib", "hand"};
  return names[size_t(type)];
}
std::string ScoreWord(const std::string& score) {
  if (score == ActionProgressLocalization::STRAIGHT_SCORE) return STRAIGHT_WORD;
  ScoreAction action{};
  TryParse(score, ScoreAction::None, action);
  return ActionProgressLocalization::GetScoreLocalization(action);
}

std::string GamesText(const ActionProgressData& data, const char* verb) {
  const auto text = fmt::format("{} [n][game_mode] {}", verb, data.goal == 1 ? "game" : "games");
  return ReplayTextModifier(text, ModeWord(data.mode), "[game_mode] ", GAME_MODE);
}
std::string PointsText(const ActionProgressData& data) {
  const auto text =
      ReplayTextModifier("Earn [n][move_type] points[game_mode]", PartWord(data.type), " [move_type]", MOVE_TYPE);
  return ReplayTextModifier(text, ModeWord(data.mode), " in [game_mode]", GAME_MODE);
}
std::string ScoreText(const ActionProgressData& data) {
  std::string text = "Have [n][score_action]";
  if (data.action == "OpponentScore") text = "Make your opponent[score_action] [n] times";
  if (data.action == "PlayerScore") {
    text = "Make [n][score_action]";
    if (data.type != EnumMoveType::None)
      text += data.type == EnumMoveType::Play ? " in the[move_type]" : " in your[move_type]";
  }
  text = ReplayTextModifier(text, PartWord(data.type), " [move_type]", MOVE_TYPE);
  return ReplayTextModifier(text, ScoreWord(data.score), " [score_action]", SCORE_ACTION);
}
std::string TextOf(const ActionProgressData& data) {
  if (data.action == "Play") return GamesText(data, "Play");
  if (data.action == "Win") return GamesText(data, "Win");
  if (data.action == "Skunk") return GamesText(data, "Win Skunk");
  if (data.action == "DpubleSkunk") return GamesText(data, "Win Double Skunk");
  return data.action.ends_with("Points") ? PointsText(data) : ScoreText(data);
}
}

std::string ActionProgressLocalization::GetLocalizationDescription(const ActionProgressData& data) {
  return ReplayTextModifier(TextOf(data), std::to_string(data.goal), GOALS, GOALS, GOAL_COLOR);
}
}
