#pragma once
#include "services/backend/data.hpp"
#include "services/store/store_ledger.hpp"

namespace services {
// Of a product that "renews" after so many seconds, and whose first purchase has a free "trial": what its purchases
// come to now. Nothing is counted along, so it is right after months away.
std::optional<RenewingProduct> RenewingAt(Utc now, const std::vector<StoreRecord>& records, const BackendData& data,
                                          const std::string& product, const std::string& account);
bool IsFree(const StoreRecord& record, const std::vector<StoreRecord>& records, const BackendData& data);
}
