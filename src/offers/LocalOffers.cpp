#include "offers/LocalOffers.hpp"

#include "ads/AdManager.hpp"
#include "app/GameNotificationMove.hpp"
#include "app/Notifications.hpp"
#include "app/PlayerRecord.hpp"
#include "base/text.hpp"
#include "base/unicode.hpp"
#include "cloud/variables/VariableManager.hpp"
#include "offers/SpecialOfferManagerV2.hpp"
#include "progression/LeagueManager.hpp"
#include "progression/LevelManager.hpp"
#include "progression/StatisticsManager.hpp"
#include "store/club/ClubSubscriptionManager.hpp"
#include "tournaments/TournamentManager.hpp"
#include "tournaments/TournamentOfferActivator.hpp"

namespace cribbage {
using Variable = VariableManager::Variable;
constexpr auto kCommonOffer = "CommonOffer";  // the views that show any pack

static RevampedInstanceCustomData Asking(EnumGrandOfferType type, const std::string& title,
                                         std::optional<int> difficulty, const char* views = kCommonOffer) {
  const RevampedInstanceExtraData extra{difficulty, views};
  return {.offerType = type, .titleOverride = title, .extraData = ToText(extra, NamedForm)};
}

void LocalOfferBase::ChangeFlagState(EnumGrandOfferType offerType) {
  if (offerType == enumGrandOfferType && !*wasGranted) wasGranted.Set(true);
}

namespace {
// For new players, at a level or after their first advertisement.
class NewPlayerOfferSale : public LocalOfferBase {
 public:
  NewPlayerOfferSale() : LocalOfferBase(EnumGrandOfferType::NPO, "NPOGranted") {
    for (auto occasion : {LevelManager::LevelUpdatedNotificaton, GameNotificationMove::MoveShown})
      NotificationManager::AddObserver(this, occasion, &NewPlayerOfferSale::GrantOffer);
  }

 private:
  void GrantOffer(const Notification& notification) {
    if (CheckOnAddedOffer()) return;
    const auto trigger = base::Split(VariableManager::Text(Variable::NPO_Offer_trigger), ':');
    const bool isLevel = notification.name == LevelManager::LevelUpdatedNotificaton.text;
    const bool isDue = isLevel ? trigger[0] == "level" && LevelManager::level() >= std::stoi(trigger.at(1))
                               : trigger[0] == "noAdsSale" && RemoveAdsSaleNPOTrigger(notification);
    if (isDue)
      SpecialOfferManagerV2::SendRequestSpecialNewOffer(Asking(enumGrandOfferType, "WELCOME PACK", 0),
                                                        VariableManager::Text(Variable::NPO_Offer_id));
  }
  // The game after the one that the first advertisement followed.
  static bool RemoveAdsSaleNPOTrigger(const Notification& notification) {
    const auto* move = notification.Data<GameNotificationMove>();
    if (!move || !move->gameBoard->IsGameOver() || !AdManager::FirstAdShown()) return false;
    static PlayerRecord<std::optional<int>> noAdsSaleGameLast{"noAdsSaleGameLast"};
    const int games = StatisticsManager::TotalGameCount();
    if (*noAdsSaleGameLast) return games > **noAdsSaleGameLast;
    noAdsSaleGameLast.Set(games);
    return false;
  }
};

// The club for less; only the form that ends by itself has sales.
class ClubSale : public LocalOfferBase {
 protected:
  using Club = ClubSubscriptionManager;
  using LocalOfferBase::LocalOfferBase;
  void Ask(const std::string& sale, const char* views) const {
    if (!sale.empty())
      SpecialOfferManagerV2::SendRequestSpecialNewOffer(Asking(enumGrandOfferType, "Lumora", {}, views),
                                                        Club::GetGrantedSubscriptionOfferID(sale));
  }
};
class SubscriptionSaleOffer : public ClubSale {
 public:
  SubscriptionSaleOffer() : ClubSale(EnumGrandOfferType::SubscriptionSale, "lumoraWasSubscribed") {
    NotificationManager::AddObserver(this, AdManager::InterstitialAdCompleted, [this] {
      if (AdManager::FirstAdShown() && !CheckOnAddedOffer() && !Club::Info().value_or(ISubscriptionInfo()).IsSubscribed)
        Ask(Club::SubscriptionSaleOfferID(), "LumoraSale");
    });
  }
};
// Once for each time that a membership has ended.
class ReSubscriptionSaleOffer : public ClubSale {
 public:
  ReSubscriptionSaleOffer() : ClubSale(EnumGrandOfferType::SubscriptionSale, "lumoraWasReSubscribed") {
    NotificationManager::AddObserver(this, Notifications::SubscriptionUpdated, [this] {
      auto* club = Club::GetSubscriptionImpl();
      if (!club || !club->IsSubscriptionExpired() || club->WasResubscribeSale() || club->CheckForActiveSale() ||
          Club::CheckPromoOnDuration())
        return;
      club->SetWasResubscribeSale(true);
      Ask(Club::ReSubscriptionSaleOfferID(), "LumoraReSubSale");
    });
  }
};

// For a tournament that could be joined; it ends together with it.
class TournamentOffer : public LocalOfferBase {
 public:
  static constexpr auto PopperIcon = "popper_tournament_offer";
  TournamentOffer() : LocalOfferBase(EnumGrandOfferType::TournamentOffer, "TournamentOffer") {
    NotificationManager::AddObserver(this, TournamentOfferActivator::TournamentOfferActivatedEvent,
                                     &TournamentOffer::GrantOffer);
    TournamentOfferActivator::Instance().Init();
  }

 private:
  void GrantOffer() {
    const auto* tournament = TournamentManager::TournamentData();
    const auto end = tournament ? tournament->FinishDate() : engine::TheClock().UtcNow() + std::chrono::hours(12);
    auto data = Asking(enumGrandOfferType, "TOURNAMENT PACK", LeagueManager::CurrentDifficulty());
    data.popperIcon = PopperIcon;
    data.expiration = std::chrono::floor<std::chrono::seconds>(end).time_since_epoch().count();
    LogInfo("[TournamentOffer][GrantOffer] Grant TournamentOffer, expiration: {}", data.expiration);
    SpecialOfferManagerV2::SendRequestGenericNewOffer(data);
  }
};

// For a new league, from silver on.
class DUSOffer : public LocalOfferBase {
 public:
  DUSOffer() : LocalOfferBase(EnumGrandOfferType::DUS, "DUSOffer") {
    NotificationManager::AddObserver(this, LeagueManager::LeagueUP, [this] {
      const auto league = LeagueManager::CurrentLeague();
      if (league < LeagueType::Silver) return;
      SpecialOfferManagerV2::SendRequestGenericNewOffer(
          Asking(enumGrandOfferType, GetTitle(league), LeagueManager::CurrentDifficulty()));
    });
  }

 private:
  static std::string GetTitle(LeagueType league) {  // "PLUTONIUM 2 PACK"
    std::string name(Name(league));
    for (auto [grade, number] : {std::pair("III", " 3"), std::pair("II", " 2")})
      if (name.ends_with(grade)) name.replace(name.size() - std::strlen(grade), name.npos, number);
    return Upper(name) + " PACK";
  }
};
}

LocalOffers MakeLocalOffers() {
  LocalOffers offers;
  offers.push_back(std::make_unique<NewPlayerOfferSale>());
  offers.push_back(std::make_unique<DUSOffer>());
  offers.push_back(std::make_unique<SubscriptionSaleOffer>());
  offers.push_back(std::make_unique<ReSubscriptionSaleOffer>());
  offers.push_back(std::make_unique<TournamentOffer>());
  return offers;
}
}
