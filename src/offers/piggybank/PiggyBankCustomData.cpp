#include "offers/piggybank/PiggyBankCustomData.hpp"

#include <charconv>

#include "app/records/TitleData.hpp"
#include "engine/time.hpp"

namespace cribbage {
void PiggyBankCustomData::Update(const ItemInstance& bank, int total) {
  const auto number = [&](const char* name) {
    int value = 0;
    if (const auto found = bank.CustomData.find(name); found != bank.CustomData.end())
      std::from_chars(found->second.data(), found->second.data() + found->second.size(), value);
    return value;
  };
  UpdateData(number("min"), number("max"), number("duration"), bank.PurchaseDate.value_or(Utc()), total);
}
void PiggyBankCustomData::UpdateByDifinition(const PiggyBankDefinition& definition, int total) {
  UpdateData(definition.min, definition.max, definition.duration, engine::TheClock().UtcNow(), total);
}
void PiggyBankCustomData::UpdateData(int min, int max, int duration, Utc start, int total) {
  *this = {.Min = min,
           .Max = max,
           .TotalReward = total,
           .IsInfinite = duration == 0,
           .ExpiredDate = start + std::chrono::seconds(duration)};
}
void PiggyBankCustomData::UpdatePiggyBankReward(int coins) {
  TotalReward += coins;
  LastAddedReward = coins;
}
int64_t PiggyBankCustomData::SecondsLeftToExpired() const {
  const auto left = std::chrono::duration_cast<std::chrono::seconds>(ExpiredDate - engine::TheClock().UtcNow());
  return IsInfinite ? 0 : std::max<int64_t>(0, left.count());
}
}
