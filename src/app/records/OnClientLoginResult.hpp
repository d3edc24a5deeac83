#pragma once
#include "app/records/PlayFab.hpp"
#include "core/rules/LeagueType.hpp"

namespace cribbage {
// What the script of a login answers; sent with "pfm:onClientLogin".
struct OnClientLoginResult {
  std::optional<cribbage::Statistics> Statistics;
  cribbage::UserData UserData;
  std::optional<std::vector<ItemInstance>> UserInventory;
  std::optional<std::vector<CatalogItem>> OffersCatalog;
  std::optional<std::map<std::string, int>> UserVirtualCurrency;
  void Fields(Archive& a);
};

struct Sessions {
  int count = 0;
  std::optional<Utc> firstSession, lastSession;
  void Fields(Archive& a);
};
// Of the regular exchange; the script may answer more, which the login brings anyway.
struct OnSyncClientResult {
  std::optional<cribbage::Statistics> Statistics;
  std::optional<std::map<std::string, Json>> settings;
  std::optional<Sessions> sessions;
  void Fields(Archive& a);
};
}
