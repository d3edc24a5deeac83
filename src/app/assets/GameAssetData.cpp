#include "app/assets/GameAssetData.hpp"

#include <map>

#include "app/ItemTypes.hpp"
#include "app/assets/AssetIds.hpp"
#include "base/log.hpp"
#include "core/rules/Enums.hpp"
#include "engine/files.hpp"

namespace cribbage {
namespace {
struct AssetTable {
  AssetTypeConfig type;
  const EnumNames& ids;
  const char* name;  // of the view or picture, from the identifier's name
  bool pictures = false;
};
const std::vector<AssetTable>& AssetTables() {
  static const std::vector<AssetTable> tables{
      {AssetTypeConfig::GeneralUIView, NamesOf(GeneralUIAssetId{}), "{}"},
      {AssetTypeConfig::Gameboard, NamesOf(GameboardAssetIdConfig{}), "{}"},
      {AssetTypeConfig::ShopItems, NamesOf(ShopItemAssetIdConfig{}), "{}"},
      {AssetTypeConfig::PromoArea, NamesOf(PromoAreaAssetIdConfig{}), "{}"},
      {AssetTypeConfig::Tournaments, NamesOf(TournamentsAssetIdConfig{}), "{}"},
      {AssetTypeConfig::ItemSprite, NamesOf(ItemSpriteAssetIdConfig{}), "{}", true},
      {AssetTypeConfig::PowerUpFtue, NamesOf(PowerupType{}), "{}FtueDialog"},
      {AssetTypeConfig::UnlockDialogs, NamesOf(UnlockType{}), "{}UnlockDialog"},
      {AssetTypeConfig::Emojis, NamesOf(EmojiNames{}), "{}", true},
      {AssetTypeConfig::Subscription, NamesOf(SubscriptionAssetName{}), "{}"},
      {AssetTypeConfig::PlayerProfile, NamesOf(PlayerProfileAssetId{}), "{}"},
      {AssetTypeConfig::ServicePrefab, NamesOf(ServicePrefabAssetConfig{}), "{}"},
  };
  return tables;
}

std::map<AssetTypeConfig, GameAssetDataHolder::Maker>& AssetMakers() {
  static std::map<AssetTypeConfig, GameAssetDataHolder::Maker> makers;
  return makers;
}

std::unique_ptr<Asset> MakeFromTable(const AssetTable& table, AssetId id) {
  const auto member = table.ids.Name(id.number);
  if (member.empty() || member == "None")
    throw std::out_of_range(fmt::format("Not available value for key {}", id.name.empty() ? "None" : id.name));
  auto name = fmt::format(fmt::runtime(table.name), member);
  if (table.pictures) return std::make_unique<SpriteAsset>(std::move(name));
  return std::make_unique<ObjectTemplate>(std::move(name), table.type == AssetTypeConfig::ServicePrefab);
}
}

const Asset* GameAssetDataHolder::GetAsset(AssetTypeConfig type, AssetId id) {
  static std::map<std::pair<AssetTypeConfig, int>, std::unique_ptr<Asset>> made;
  const auto table =
      std::find_if(AssetTables().begin(), AssetTables().end(), [&](auto& known) { return known.type == type; });
  const auto maker = AssetMakers().find(type);
  if (table == AssetTables().end() && maker == AssetMakers().end()) {
    LogError("Object with Id={} and type = {} is missing", id.name, Name(type));
    return nullptr;
  }
  auto& asset = made[{type, table == AssetTables().end() ? 0 : id.number}];
  if (!asset) asset = table == AssetTables().end() ? maker->second() : MakeFromTable(*table, id);
  return asset.get();
}

std::vector<const ObjectTemplate*> GameAssetDataHolder::Templates() {
  std::vector<const ObjectTemplate*> all;
  for (auto& table : AssetTables())
    for (auto& [name, number] : table.ids.Members())
      if (name != "None" && !table.pictures)
        all.push_back(static_cast<const ObjectTemplate*>(GetAsset(table.type, AssetId(number, name))));
  return all;
}

bool GameAssetDataHolder::Register(AssetTypeConfig type, Maker make) {
  return AssetMakers().emplace(type, make).second;
}

Json GameAssetDataHolder::ReadConfiguration(const std::string& name) {
  const auto text = engine::ReadFile(engine::AssetPath("config/" + name + ".json")).value_or("");
  if (auto json = ParseJson(text)) return std::move(*json);
  LogError("assets/config/{}.json is missing or damaged", name);
  return Json::object();
}
}
