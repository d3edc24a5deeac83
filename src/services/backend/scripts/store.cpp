#include "services/backend/script.hpp"
#include "services/store/local_store.hpp"

// Goods for money. Only a receipt of the platform's store brings them, and only once.
namespace services {
constexpr auto kDollarsSpent = "PlayerTotalDollarsSpent";

SCRIPT(onStorePurchase) {
  const auto text = Text(arguments, "receipt");
  if (!IsGenuineReceipt(text, Text(arguments, "signature")))
    Refuse(BackendCode::NotAllowed, "The store doesn't know this receipt");
  player.Books().isPrecious = true;
  const Json receipt = Json::parse(text);
  const auto product = Text(receipt, "product"), transaction = Text(receipt, "transaction");
  const auto* item = player.Data().CatalogItem(product);
  const auto& price = item ? Member(Member(*item, "VirtualCurrencyPrices"), "RM") : Json();
  if (!price.is_number_integer()) Refuse(BackendCode::ItemNotFound, product + " isn't sold for money");

  auto& database = player.Database();
  const auto isKnown = [&](const std::string& owner) {
    return database.Prepare("SELECT 1 FROM receipts WHERE id = ? AND player = ?").Bind(transaction, owner).Step();
  };
  // What lasts is paid for once and comes with each account on the phone.
  const bool lasts = !item->contains("uses");
  const std::string anybody;
  const bool isNew = !isKnown(anybody);
  if (isNew) {
    database.Run("INSERT INTO receipts VALUES (?, ?, ?)", transaction, anybody, product);
    constexpr int64_t kDollar = 100;
    player.SetStatistic(kDollarsSpent,
                        player.Statistic(kDollarsSpent) + (price.get<int64_t>() + kDollar - 1) / kDollar);
  }
  if (lasts ? !isKnown(player.Id()) : isNew) {
    if (lasts) database.Run("INSERT INTO receipts VALUES (?, ?, ?)", transaction, player.Id(), product);
    if (!lasts || !player.Owns(product)) player.Grant(product);
  }
  return {{"Inventory", player.Inventory()},
          {"VirtualCurrency", player.Balances()},
          {kDollarsSpent, player.Statistic(kDollarsSpent)}};
}
}
