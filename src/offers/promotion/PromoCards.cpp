#include "offers/promotion/PromoCards.hpp"

#include "app/NotificationManager.hpp"
#include "app/assets/AssetIds.hpp"
#include "app/utils/TextFormat.hpp"
#include "backend/PlayFabManager.hpp"
#include "offers/TimedSpecialOfferDialog.hpp"
#include "offers/promotion/CrossPromoController.hpp"
#include "offers/ui/OfferCards.hpp"
#include "offers/ui/SpecialOfferBase.hpp"
#include "store/club/ClubSubscriptionManager.hpp"
#include "tournaments/ui/CrownScrollAsset.hpp"

namespace cribbage {
REGISTER(BasePromoCardView)
REGISTER(PromotionalCard)
REGISTER(IAPSalePromoCard)
REGISTER(CrossPromoCardView)
REGISTER(EventPerkPromoCardView)
REGISTER(TournamentPromoCardView)
using NewsItem = Ptr<PromotionalTypeData>;

static void React(const NewsItem& item) {
  LogInfo("[PromotionalCard] ID: {}", item->reactionEventName);
  NotificationManager::PostNotification({}, NotificationName(item->reactionEventName), item);
}
void BasePromoCardView::OnPromoButtonClick(const NewsItem& item) { React(item); }

void PromotionalCard::CreatePromotionalCard(const NewsItem& item) {
  const bool isClub = item->PrefabName == PromoAreaAssetIdConfig::PromoCardSubscriptionCard;
  const auto clubCard = ClubSubscriptionManager::IsBasicSubscriptionType() ? SubscriptionAssetName::Basic
                                                                           : SubscriptionAssetName::Intermediate;
  auto& made = engine::Make(std::string(isClub ? Name(clubCard) : Name(item->PrefabName)), *promoContent);
  promoButton->Owner().SetActive(!isClub);  // that one has its own
  auto* view = made.Get<BasePromoCardView>();
  if (!view) return;
  promoButton->clicked = [item, view] { view->OnPromoButtonClick(item); };
  view->InitPromoData(item);
  view->InitButton(*promoButton);
}

void PromotionalCard::Sample() {
  if (!promoContent->Children().empty()) return;
  auto item = New<PromotionalTypeData>();
  item->PrefabName = PromoAreaAssetIdConfig::PromoCardInviteFriends;
  CreatePromotionalCard(item);
}

void IAPSalePromoCard::InitPromoData(const NewsItem& item) {
  OfferCards::MakeLobbyCard(Cast<IapSalePromotionalData>(item)->itemInstance, Owner());
}
void IAPSalePromoCard::Sample() {
  Component& offer = engine::Make<SpecialOfferBase>("OfferLobbyCard", Owner());
  offer.Sample();
}

std::string Read(const std::string& text, PromoCardViewData& pair) {
  const auto gap = text.find(' ');
  if (gap == text.npos) return "'" + text + "' needs a game and its picture";
  pair = {text.substr(0, gap), text.substr(gap + 1)};
  return {};
}
void CrossPromoCardView::Created() { CrossPromoController::PreparePromoAreaCardAnalytic(); }
void CrossPromoCardView::Destroyed() { CrossPromoController::TryToSendPromoAreaCardAnalytic(false); }
void CrossPromoCardView::InitPromoData(const NewsItem& item) {
  const auto& game = *Cast<CrossPromotionalData>(item);
  const auto known = std::find_if(crossPromoImages.begin(), crossPromoImages.end(),
                                  [&](auto& image) { return image.Name == game.gameName(); });
  crossPromoImage->art.name = known == crossPromoImages.end() ? "" : known->Sprite;
  gameTitle->text = FormatText("<size=40>{0}</>", {game.catalogItem.DisplayName});
  if (!game.buttonLabel.empty()) buttonText = game.buttonLabel;
}
void CrossPromoCardView::OnPromoButtonClick(const NewsItem& item) {
  CrossPromoController::TryToSendPromoAreaCardAnalytic(true);
  CrossPromoController::TryToSendCrossPromoClickEvent();
  React(item);
}

namespace {
struct PerkLook {
  int OfferCustomData::*factor;
  const char *art, *what;
};
constexpr PerkLook kPerkLooks[] = {{&OfferCustomData::medalMultiplier, "Medal", "medals"},
                                   {&OfferCustomData::expMultiplier, "XpDefaultIcon", "XP"},
                                   {&OfferCustomData::coinMultiplier, "CoinPackSmallIcon", "coins"}};
}
void EventPerkPromoCardView::InitPromoData(const NewsItem& item) {
  const auto& offer = Cast<EventPerkPromotionalData>(item)->itemData;
  countdownTimer->Owner().SetActive(offer.Expiration.has_value());
  if (offer.Expiration) countdownTimer->SetTimeRemaining(*offer.Expiration - engine::TheClock().UtcNow());
  if (const auto* event = PlayFabManager::CatalogItemForOffer(offer))
    eventTitle->text = FormatText("<size=40>{0}</>", {event->DisplayName});
  const auto data = PlayFabManager::GetOfferCustomData(&offer).value_or(OfferCustomData());
  for (auto& look : kPerkLooks)
    if (const int factor = data.*look.factor; factor > 1) {
      icon->art.name = look.art;
      eventDescription->text = FormatText(factor == 2 ? "Twice the {1}" : "{0} times the {1}", {factor, look.what});
      return;
    }
}
void EventPerkPromoCardView::OnPromoButtonClick(const NewsItem& item) {
  React(item);
  TimedSpecialOfferDialog::Show("Popper", Cast<EventPerkPromotionalData>(item)->itemData, {});
}

void TournamentPromoCardView::InitPromoData(const NewsItem& item) {
  const auto& tournament = *Cast<TournamentPromotionalData>(item);
  tournamentTimer->Owner().SetActive(tournament.finish.has_value());
  if (tournament.finish) tournamentTimer->SetTimeRemaining(*tournament.finish - engine::TheClock().UtcNow());
  if (tournament.IsCrown) iconImage->art.name = CrownScrollAsset::Shared().GetTopItem();
}
}
