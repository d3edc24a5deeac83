#include "goals/slots/ProgressionStorage.hpp"

#include "app/PlayerData.hpp"
#include "base/text.hpp"
#include "engine/preferences.hpp"
#include "goals/slots/ActionProgressDataConvertore.hpp"
#include "goals/slots/ActionProgression.hpp"
#include "goals/slots/ProgressionBuilder.hpp"
#include "goals/slots/ProgressionCommands.hpp"

namespace cribbage {
namespace {
using engine::Preferences;
constexpr char kBetween = ']';
std::string ProgressionKey() { return PlayerData::KeyOf("ps:actual"); }
std::string SlotKey(size_t index) { return PlayerData::KeyOf(fmt::format("ps:goal:{}", index)); }

engine::Utc DateIn(const std::string& text) {
  engine::Utc date;
  if (!engine::FromIso(text, date)) throw std::invalid_argument(text);
  return date;
}

std::string LineOf(const ProgressionData& data) {
  auto line = fmt::format("{}]{}]{}]{}", data.version, data.totalStars, Name(data.type), data.collectedStars);
  if (data.type == EnumProgressType::challenge) return line;
  line += kBetween + engine::ToIso(data.expired);
  for (auto type : data.refreshedByAd) line += fmt::format("]{}", Name(type));
  return line;
}
Ptr<ProgressionData> ProgressionIn(const std::string& line) {
  const auto fields = base::Split(line, kBetween);
  auto data = New<ProgressionData>();
  data->version = fields.at(0), data->totalStars = std::stoi(fields.at(1));
  data->type = Parse<EnumProgressType>(fields.at(2)), data->collectedStars = std::stoi(fields.at(3));
  if (data->type == EnumProgressType::challenge) return data;
  data->expired = DateIn(fields.at(4));
  for (size_t i = 5; i < fields.size(); ++i) data->refreshedByAd.push_back(Parse<EnumGoalType>(fields[i]));
  return data;
}

std::string LineOf(const GoalProgressionData& goal) {
  auto line = fmt::format("{}]{}]{}]{}]{}]{}", goal.ID, Name(goal.type), goal.skipPrice, goal.refreshPrice,
                          goal.currencyReward, goal.actionProgression->GetSavedData());
  return goal.state == EnumGoalState::coolDown ? line + kBetween + engine::ToIso(goal.expiredDate) : line;
}
Ptr<GoalProgressionData> SlotIn(const std::string& line) {
  const auto fields = base::Split(line, kBetween);
  auto slot = New<GoalProgressionData>();
  slot->ID = fields.at(0), slot->type = Parse<EnumGoalType>(fields.at(1));
  slot->skipPrice = std::stoi(fields.at(2)), slot->refreshPrice = std::stoi(fields.at(3));
  slot->currencyReward = std::stoi(fields.at(4));
  if (fields.size() > 6) slot->expiredDate = DateIn(fields[6]);
  GoalProgressionBuilder::RestoreCounter(*slot, ActionProgressDataConvertore::ConvertSavedData(fields.at(5)));
  return slot;
}

template <class F>
auto ReadLine(const std::string& key, const char* problem, F read) -> decltype(read(key)) {
  if (const auto line = Preferences::Text(key); !line.empty()) try {
      return read(line);
    } catch (const std::exception&) {
      ProgressionSystemLog::AddErrorLogic(problem);
    }
  return {};
}
}

Ptr<ProgressionData> ProgressionStorage::UploadSavedProgressionData() {
  const auto data = ReadLine(ProgressionKey(), "CAN'T PARSS Saved Progression Data", ProgressionIn);
  while (data) {
    auto slot = ReadLine(SlotKey(data->goalsProgression.size()), "CAN'T PARSS Saved GOALProgression  Data", SlotIn);
    if (!slot) break;
    data->goalsProgression.push_back(std::move(slot));
  }
  return data;
}
void ProgressionStorage::SaveProgressionData(const ProgressionData& data) {
  Preferences::Set(ProgressionKey(), LineOf(data));
  for (size_t i = 0; i < data.goalsProgression.size(); ++i) SaveGoalProgressionData(i, *data.goalsProgression[i]);
}
void ProgressionStorage::SaveGoalProgressionData(size_t index, const GoalProgressionData& goal) {
  Preferences::Set(SlotKey(index), LineOf(goal));
}
void ProgressionStorage::RemoveAllSavedProgression() {
  Preferences::Delete(ProgressionKey());
  for (size_t i = 0; Preferences::Has(SlotKey(i)); ++i) Preferences::Delete(SlotKey(i));
}
}
