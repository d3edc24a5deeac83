#include "services/store/renewal.hpp"

namespace services {
using std::chrono::milliseconds, std::chrono::seconds;

static int64_t Length(const BackendData& data, const std::string& product, const char* what) {
  const auto* item = data.CatalogItem(product);
  return item ? item->value(what, int64_t{0}) : 0;
}
bool IsFree(const StoreRecord& record, const std::vector<StoreRecord>& records, const BackendData& data) {
  if (!Length(data, record.product, "trial")) return false;
  const auto first = std::find_if(records.begin(), records.end(), [&](auto& other) {
    return other.IsPaid() && other.buyer.account == record.buyer.account && Length(data, other.product, "renews");
  });
  return first == records.end() || first->id == record.id;
}

// The end of the time that is paid at a certain moment.
static Utc EndAt(Utc moment, Utc since, seconds trial, milliseconds period) {
  const Utc paid = since + trial;
  return moment < paid ? paid : paid + ((moment - paid) / period + 1) * period;
}
static Utc TimeOf(const std::string& text) {
  Utc time{};
  FromIso(text, time);
  return time;
}
std::optional<RenewingProduct> RenewingAt(Utc now, const std::vector<StoreRecord>& records, const BackendData& data,
                                          const std::string& product, const std::string& account) {
  const seconds period(Length(data, product, "renews"));
  const auto last = std::find_if(records.rbegin(), records.rend(), [&](auto& record) {
    return record.IsPaid() && record.product == product && record.buyer.account == account;
  });
  if (period <= seconds() || last == records.rend()) return {};
  const Utc since = TimeOf(last->time);
  const seconds trial(IsFree(*last, records, data) ? Length(data, product, "trial") : 0);
  RenewingProduct state{.paidUntil = EndAt(now, since, trial, period), .isCancelled = !last->cancelled.empty()};
  for (auto& stop : {last->cancelled, last->unpaid})
    if (!stop.empty()) state.paidUntil = std::min(state.paidUntil, EndAt(TimeOf(stop), since, trial, period));
  state.isActive = now < state.paidUntil;
  state.isTrial = state.isActive && now < since + trial;
  return state;
}
}
