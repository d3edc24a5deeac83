#include "goals/slots/ActionProgressDataConvertore.hpp"

#include "base/text.hpp"

namespace cribbage {
std::string ActionProgressDataConvertore::ConvertToSaveData(const ActionProgressData& data) {
  auto text = fmt::format("n:{}|a:{}", data.goal, data.action);
  if (data.mode != GameMode::None) text += fmt::format("|m:{}", Name(data.mode));
  if (data.type != EnumMoveType::None) text += fmt::format("|t:{}", Name(data.type));
  if (!data.score.empty()) text += "|s:" + data.score;
  return text + fmt::format("|progress:{}", data.progress);
}
ActionProgressData ActionProgressDataConvertore::ConvertSavedData(const std::string& text) {
  ActionProgressData data;
  for (auto& part : base::Split(text, '|')) {
    const auto colon = part.find(':');
    if (colon == part.npos) throw std::invalid_argument(part);
    const auto key = part.substr(0, colon), value = part.substr(colon + 1);
    if (key == "n") data.n = value;
    if (key == "a") data.action = value;
    if (key == "m") data.mode = Parse<GameMode>(value);
    if (key == "t") data.type = Parse<EnumMoveType>(value);
    if (key == "s") data.score = value;
    if (key == "progress") data.progress = std::stoi(value);
  }
  return data;
}
}
