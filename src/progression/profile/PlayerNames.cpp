#include "app/LocalUserSettings.hpp"
#include "app/SoundManager.hpp"
#include "app/StorageManager.hpp"
#include "app/utils/Extensions.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "backend/PlayFabManager.hpp"
#include "backend/auth/AuthorizationFlow.hpp"
#include "base/unicode.hpp"
#include "progression/profile/PlainName.hpp"
#include "progression/profile/PlayerProfileManager.hpp"
#include "progression/social/FacebookManager.hpp"
#include "services/random_names.hpp"
#include "store/PurchaseManager.hpp"
#include "ui/ErrorCanvas.hpp"

// How the player's name is made up, paid for and changed.
namespace cribbage {
using Manager = PlayerProfileManager;
using enum ChangeNameResult;

std::string PlainName(const std::string& name) {
  constexpr size_t kLongest = 40;
  std::string plain;
  for (const char letter : base::CutToUtf16(name, kLongest))
    plain += letter == '<' ? std::string("\xe2\x80\xb9") : std::string(1, uint8_t(letter) < ' ' ? ' ' : letter);
  return plain;
}

static CsvResourceNameGenerationStrategy& Names() {
  static CsvResourceNameGenerationStrategy strategy("config/NameGeneration.csv");
  return strategy;
}
std::string Manager::GetRandomName() { return Names().GetRandomName(); }
std::string Manager::NameOfGuest(const std::string& player) {
  uint64_t seed = 0;
  for (const char letter : player) seed = seed * 31 + uint8_t(letter);
  Random random(seed);
  return Names().GetRandomName(random);
}
bool Manager::FreeNameChangeAvailable() { return !PlayFabManager::GetFlag(NAME_CHANGED_FREE_FLAG); }

namespace {
struct NameChange {
  std::string name;
  Manager::NameHandler handler;
  bool ignoresFree = false, isPaid = false;
  void Answer(ChangeNameResult result) const { EventExtensions::SafeInvoke(handler, result); }
};

// What was paid for stays in the inventory until a name has come of it.
void TakePayment() {
  auto& items = PlayFabDataStore::inventory();
  const auto paid = std::ranges::find(items, Manager::ChangeNameItemId, &ItemInstance::ItemId);
  if (paid == items.end()) return;
  const auto instance = paid->ItemInstanceId;
  if (paid->RemainingUses.value_or(1) > 1) {
    --*paid->RemainingUses;
    PlayFabDataStore::MarkDirty(items);
  } else
    PlayFabDataStore::RemoveInventoryItem(Manager::ChangeNameItemId);
  PlayFabManager::ConsumeInventoryItem(1, instance, [](auto*, const PlayFabError* error) {
    if (error) LogError("a change of name was not taken: {}", error->GenerateErrorReport());
  });
}
void Settle(const NameChange& change) {
  if (change.isPaid) TakePayment();
  if (!change.ignoresFree) PlayFabManager::SetFlag(Manager::NAME_CHANGED_FREE_FLAG, true);
}

void Send(const NameChange& change) {
  const auto accepted = [change](auto&) {
    Settle(change);
    Manager::SetOnBoardingComplete();
    Manager::ProfileUpdated();
    change.Answer(Success);
  };
  const auto refused = [change](const PlayFabError& error) {
    if (error.Error != PlayFabErrorCode::ProfaneDisplayName) return change.Answer(UnknownError);
    Settle(change);
    change.Answer(ProfanityCheckFailed);
  };
  PlayFabManager::UpdateUserName(change.name, accepted, refused);
}

void Buy(const NameChange& change) {
  PurchaseManager::GetCatalogItem(Manager::ChangeNameItemId, [change](const CatalogItem* item) {
    if (!item) return change.Answer(PurchaseError);
    if (PlayFabManager::CoinBalance() < PurchaseManager::GetCoinCost(item)) return change.Answer(NotEnoughCoins);
    PurchaseManager::Purchase(item->ItemId, "ChangeName", "ChangeName", [change](const PurchaseResult& result) {
      if (!result.isSuccess()) {
        ErrorCanvas::Show(result.ErrorMessage);
        return change.Answer(PurchaseError);
      }
      SoundManager::PlaySound("purchaseWithCoins");
      Send(change);
    });
  });
}
}

void Manager::ChangeName(const std::string& newName, NameHandler handler, bool ignoreFreeChangeAvailability) {
  LogInfo("[PlayerProfileManager] ChangeName: {}, ignoreFreeChangeAvailability: {}", newName,
          ignoreFreeChangeAvailability);
  NameChange change{.name = base::Trimmed(newName), .handler = std::move(handler)};
  change.ignoresFree = ignoreFreeChangeAvailability;
  change.isPaid = !ignoreFreeChangeAvailability && !FreeNameChangeAvailable();
  const auto length = base::Utf16Length(change.name);
  if (change.name == CurrentPlayerProfile().Name()) return change.Answer(SameName);
  if (length < MinNameLength || length > MaxNameLength) return change.Answer(LengthRestrictionsCheckFailed);
  if (!PlayFabManager::IsLoggedIn()) return change.Answer(DeviceOffline);
  const bool mustBuy = change.isPaid && !PlayFabDataStore::InventoryItemForId(ChangeNameItemId);
  mustBuy ? Buy(change) : Send(change);
}

// What the player is called where he has logged in; empty when nowhere.
static std::string NameOfLogin() {
  if (FacebookManager::IsSignedIn()) {
    const auto user = FacebookManager::CurrentUser();
    return user.first_name.empty() ? user.name : user.first_name;
  }
  return LocalUserSettings::nameAtApple.Get().value_or("");
}
// Only what the player could have typed himself.
static std::string AsTyped(const std::string& name) {
  auto letters = base::ToCharacters(base::Composed(name));
  std::erase_if(letters, [](char32_t letter) { return !base::IsPlainLetterOrDigit(letter); });
  return base::ToUtf8(letters);
}
void Manager::TakeNameOfLogin() {
  if (!std::exchange(namesAfterLogin, true)) StartRoutine(SetNameAfterLogin());
}
// A login may still lead to another account, and that one may have a name.
engine::Routine Manager::SetNameAfterLogin() {
  co_await engine::NextFrame();
  co_await engine::Until([] { return PlayFabManager::IsLoggedIn() && !AuthorizationFlow::IsAnyRunning(); });
  namesAfterLogin = false;
  if (FacebookManager::IsSignedIn()) SetOnBoardingComplete();
  auto name = NameOfLogin();
  LogInfo("[PlayerProfileManager] SetNameAfterLogin: {}", name);
  name = base::CutToUtf16(AsTyped(name), MaxNameLength);
  if (name.empty() || !CurrentPlayerProfile().IsNameDefault()) co_return;
  while (base::Utf16Length(name) < MinNameLength) name += "0";
  ChangeName(
      name,
      [](ChangeNameResult result) {
        if (result == Success)
          LogInfo("SetNameAfterLogin result: {}", cribbage::Name(result));
        else
          LogError("SetNameAfterLogin result: {}", cribbage::Name(result));
      },
      true);
}
}
