#include "cloud/variables/VariableManager.hpp"
#include "progression/PowerupManager.hpp"
#include "progression/UnlockManager.hpp"
#include "store/ui/QuickStoreDialog.hpp"
#include "store/ui/StoreLoader.hpp"
#include "tests/backend/account.hpp"

namespace cribbage {
// Of each segment the best item stands on the counter that the player can use already.
TEST(StoreChoice, FollowsWhatIsUnlocked) {
  LogIn();
  (new UnlockManager)->Initialize().Forget();
  UnlockManager::UnlockItem(UnlockType::Undo);
  UnlockManager::UnlockItem(UnlockType::GoldenHand);
  RunUntil(
      [] { return UnlockManager::IsUnlocked(UnlockType::Undo) && UnlockManager::IsUnlocked(UnlockType::GoldenHand); });
  struct Row {
    const char* name;
    std::vector<std::pair<const char*, Json>> items;  // with their unlocks; null: in no segment
    std::vector<std::string> shown;
  };
  const Row rows[] = {
      {"the one that needs more takes the place",
       {{"a1", Json::array()}, {"a2", nullptr}, {"a3", {"GoldenHand", "Undo"}}},
       {"a3", "a2"}},
      {"locked ones stay away", {{"b1", Json::array()}, {"b2", {"PointDoubler"}}}, {"b1"}},
      {"a locked first one makes room", {{"c1", {"PointDoubler"}}, {"c2", {"Undo"}}}, {"c2"}},
      {"only the regular product without ads",
       {{"kv.removeads", nullptr}, {"offer.kv.removeads.sale.0299", nullptr}},
       {"kv.removeads"}},
  };
  for (auto& row : rows) {
    GetStoreItemsResult store;
    for (auto& [id, unlocks] : row.items)
      store.Store.push_back(
          {.ItemId = id,
           .CustomData = unlocks.is_null() ? Json() : Json{{"segment", "one"}, {"mustBeUnlocked", unlocks}}});
    std::vector<std::string> shown;
    for (auto& item : BundleStoreExpandedMethods::GetBestStoreItems(PlayfabStore(store))) shown.push_back(item.ItemId);
    EXPECT_EQ(shown, row.shown) << row.name;
  }
}

// Whoever has used up a power-up is offered more, where the variables want it; the game waits no longer than that.
TEST(LowBalanceStore, OpensWhereTheVariablesWantIt) {
  LogIn();
  struct Row {
    Json enabled, id;
    PowerupType type;
    bool opens;
  };
  const Row* served = nullptr;
  VariableManager::remoteValue = [&](const std::string& key) -> const Json* {
    return key == "lowBallanceQuickStoreEnabled" ? &served->enabled
           : key == "lowBallanceQuickStoreID"    ? &served->id
                                                 : nullptr;
  };
  for (auto& row : {Row{false, "lowBalance", PowerupType::GoldenHand, false},
                    {false, "lowBalance", PowerupType::DiscardHint, false},
                    {true, "Default", PowerupType::GoldenHand, false},
                    {true, "Default", PowerupType::DiscardHint, true},
                    {true, "", PowerupType::GoldenHand, false},
                    {true, "lowBalance", PowerupType::GoldenHand, true}}) {
    served = &row;
    SCOPED_TRACE(fmt::format("{} {} {}", row.enabled.dump(), row.id.dump(), Name(row.type)));
    QuickStoreDialog::SetMinBalanceCount(1000);
    const auto closed = QuickStoreDialog::ShowStoreDialog(row.type);
    RunFor(2);
    auto* dialog = engine::TheWorld().FindFirst<QuickStoreDialog>();
    EXPECT_EQ(dialog != nullptr, row.opens);
    EXPECT_EQ(closed.IsComplete(), !row.opens);
    if (!dialog) continue;
    EXPECT_EQ(dialog->container->Children().size(), 1u) << "the small pack";
    dialog->Dismiss();
    RunFor(1);
    EXPECT_TRUE(closed.IsComplete());
  }
  served = nullptr;
  VariableManager::remoteValue = nullptr;
  QuickStoreDialog::SetMinBalanceCount(0);
  EXPECT_TRUE(QuickStoreDialog::ShowStoreDialog(PowerupType::Undo).IsComplete()) << "some are left";
}
}
