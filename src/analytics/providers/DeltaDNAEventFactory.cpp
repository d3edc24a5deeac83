/*
 * Translates the game's generic events into the names and keys DeltaDNA uses. CreateEvent looks
 * for the first entry of _transformersRegistry that accepts the name, calls its transformer and
 * strips null values from the result. A transformer gets the name and the parameters and returns a
 * new event; null Parameters in it mean that nothing is to be reported. Some add figures read at
 * that moment from statistics trackers or AdManager, so the time of the call matters. A missing
 * required key throws out of CreateEvent, and only ChallengeComplete keeps state from one event to
 * the next.
 */
#include "analytics/providers/DeltaDNAEventFactory.hpp"

#include <algorithm>

#include "ads/AdManager.hpp"
#include "analytics/DynamicStatisticsTrackingManager.hpp"
#include "app/utils/StringExtensions.hpp"
#include "cloud/variables/ABTestSubscriptions.hpp"

namespace cribbage {
namespace {
using Keys = std::vector<std::pair<const char*, const char*>>;  // DeltaDNA's, and the game's

// An event sent without parameters keeps them null, and CreateEvent then reports nothing.
DeltaDNAEvent Unchanged(const std::string& name, const Json& parameters) { return {name, parameters}; }

// Another name, and some of the parameters under other keys.
auto Renaming(const char* newName, const Keys& keys) {
  // The keys are captured by value, as the list given to Renaming is gone once the registry is
  // built. Parameters that aren't listed are dropped.
  return [=](const std::string&, const Json& parameters) {
    // An empty object and not null, so that an event with no keys at all, such as
    // ftueStartIntroAnimation, still passes CreateEvent.
    Json renamed = Json::object();
    // at throws when the game's key is missing. With the pair storeType, StoreType, the value
    // under StoreType moves to storeType.
    for (auto& [key, generic] : keys) renamed[key] = parameters.at(generic);
    return DeltaDNAEvent{newName, std::move(renamed)};
  };
}

// Lets through text alone: an id c7 stays c7, while a number or a missing key gives otherwise, by
// default null, which CreateEvent strips later.
Json TextOr(const Json& parameters, const char* key, Json otherwise = nullptr) {
  const Json value = parameters.value(key, Json());
  return value.is_string() ? value : otherwise;
}
const DynamicStatisticsTracker& TrackerNamed(const std::string& name) {
  return *DynamicStatisticsTrackingManager::GetTracker(name, true);
}

// Result holds platform and outcome joined by an underscore: Apple_Success gives Success and
// APPLE. An outcome of Guest has no platform.
DeltaDNAEvent SocialConnect(const std::string& name, const Json& parameters) {
  // Without an underscore rfind gives npos, and adding 1 wraps to 0, so last is the whole text.
  const std::string result = parameters.at("Result"), last = result.substr(result.rfind('_') + 1);
  Json made = {{"socialConnectResult", last}};
  if (last != "Guest") {
    // A result longer than its last part has a platform in front, up to the first underscore; a
    // bare Success counts as FACEBOOK.
    std::string platform = result.size() > last.size() ? result.substr(0, result.find('_')) : "FACEBOOK";
    std::ranges::transform(platform, platform.begin(), [](char c) { return char(std::toupper(c)); });
    made["socialPlatform"] = platform;
  }
  made["isFirstTimeUserExperience"] = name == "FTUE_LoginResult";
  return {"socialConnect", std::move(made)};
}

// Undo_Used gives Undo; the parameters aren't looked at.
DeltaDNAEvent PowerUpUsed(const std::string& name, const Json&) {
  return {"powerUpUsed", {{"powerUpName", name.substr(0, name.find('_'))}}};
}

DeltaDNAEvent ChallengeFinishRecharging(const std::string&, const Json& parameters) {
  Json made = {{"timeRemaining", parameters.value("timeRemaining", Json(0))}};
  // contains comes first, because operator[] on a const Json must not be asked for a missing key.
  if (parameters.contains("method")) made["methodName"] = parameters["method"];
  return {"challengeFinishRecharging", std::move(made)};
}

// Two kinds of ad become one event, and the session counts are those AdManager holds at this
// moment. Ads that weren't shown or watched return null Parameters and are dropped.
DeltaDNAEvent AdShow(const std::string& name, const Json& parameters) {
  if (name == "Ad_InterstitialConsumed") {
    if (parameters.at("Cause") != "Shown") return {};
    return {"adShow", {{"adType", "INTERSTITIAL"}, {"adSessionCount", AdManager::InterstitialsShownInSession()}}};
  }
  // A missing Result compares as null and so is dropped too.
  if (parameters.value("Result", Json()) != "watched") return {};
  return {"adShow",
          {{"adType", "REWARDED_VIDEO"},
           {"rewardName", parameters.at("Reward")},
           {"adSessionCount", AdManager::RewardedShownInSession()}}};
}

// Joins the game's own summary with the tracker of its mode, so a GameMode of Solo reads the
// tracker game_Solo. The zero balance count is reported as yes or no: 2 gives true.
DeltaDNAEvent MatchSummary(const std::string&, const Json& parameters) {
  const auto& tracker = TrackerNamed("game_" + parameters.at("GameMode").get<std::string>());
  Json made = {{"isFirstTimeUserExperience", parameters.at("IsFTUE")},
               {"matchID", parameters.at("GameId")},
               {"matchType", parameters.at("GameMode")},
               {"difficultyString", parameters.at("Difficulty")},
               {"matchResult", parameters.at("Skunk_Result")},
               {"powerUpsUsed", tracker.PowerUpsUsed},
               {"matchPowerUpsZeroBalance", tracker.PowerUpsZeroBalanceCount > 0}};
  // Same key on both sides, and each is required, as at throws without it.
  for (auto* key : {"matchRoundsCount", "rawGamePointsPlayer", "rawGamePointsOpponent", "aiName", "playerZentoSkill",
                    "playerZentoSkillVar", "aiZentoSkill", "randomMatch"})
    made[key] = parameters.at(key);
  return {"matchSummary", std::move(made)};
}

DeltaDNAEvent LevelUp(const std::string&, const Json& parameters) {
  const auto& tracker = TrackerNamed(DynamicStatisticsTrackingManager::LEVEL);
  return {"levelUp",
          {{"userLevel", parameters.at("level")},
           {"gameTimeToLevelUp", tracker.GameMinutes()},
           {"realTimeToLevelUp", tracker.RealMinutes()}}};
}

// A skipped challenge completes too, and is reported once.
auto ChallengeComplete() {
  // lastSkipped sits behind a shared_ptr, so copies of the lambda share one memory and a lambda
  // that isn't mutable can still write it. Skipping c7 reports it and stores c7; the completion of
  // c7 that follows returns an empty event; a completion of c8 is reported as playing. The skip
  // must arrive first.
  return [lastSkipped = std::make_shared<Json>()](const std::string& name, const Json& parameters) -> DeltaDNAEvent {
    const bool skipped = name == "Challenge_Skipped";
    const Json id = TextOr(parameters, skipped ? "ChallengeID" : "id");
    if (skipped)
      *lastSkipped = id;
    else if (id == *lastSkipped)
      return {};
    // SkipByRv goes before the rest, so a skip made that way isn't reported as spentCoins.
    const char* method = parameters.contains("SkipByRv") ? "Rv" : skipped ? "spentCoins" : "playing";
    const auto& tracker = TrackerNamed(DynamicStatisticsTrackingManager::CHALLENGE);
    return {"challengeComplete",
            {{"challengeID", id}, {"gameTime", tracker.GameMinutes()}, {"challengeCompletionMethod", method}}};
  };
}

// Only the boolean true counts as completed; a number 1 or a text doesn't equal it and gives
// failed.
DeltaDNAEvent DailyGoalResult(const std::string&, const Json& parameters) {
  return {"dailyGoalResult",
          {{"goalID", parameters.at("GoalID")},
           {"goalLength", parameters.at("GoalLength")},
           {"gameTime", TrackerNamed(DynamicStatisticsTrackingManager::DAILY_GOAL).GameMinutes()},
           {"goalResult", parameters.at("Success") == true ? "completed" : "failed"}}};
}
// Id and length pass through TextOr, so one that is missing or isn't text is left out instead of
// throwing.
DeltaDNAEvent DailyGoalStarted(const std::string&, const Json& parameters) {
  return {"dailyGoalStart",
          {{"goalID", TextOr(parameters, "GoalID")},
           {"goalLength", TextOr(parameters, "GoalLength")},
           {"goalResult", parameters.at("Success") == true ? "completed" : "failed"}}};
}

DeltaDNAEvent TournamentResult(const std::string&, const Json& parameters) {
  const auto& tracker = TrackerNamed(DynamicStatisticsTrackingManager::TOURNAMENT);
  Json made = {{"tournamentRank", parameters.at("Rank")},
               {"tournamentPoints", parameters.at("Points")},
               {"gameTime", tracker.GameMinutes()},
               {"powerUpsUsed", tracker.PowerUpsUsed},
               {"coinsSpent", tracker.CoinsSpent}};
  // LogTournamentResult adds these only when there is crowns data, so they are copied if present
  // and not required.
  for (auto* key : {"crownPointsTotal", "crownPointsIncrement", "seasonName", "seasonCrowns", "totalCrowns"})
    if (parameters.contains(key)) made[key] = parameters[key];
  return {"tournamentResult", std::move(made)};
}

// Screen_Opened is told as an interaction: a Screen of Shop gives UIType screen, UIAction open and
// UIName Shop.
DeltaDNAEvent UiInteraction(const std::string& name, const Json& parameters) {
  if (name == "uiInteraction") return {name, parameters};
  return {"uiInteraction", {{"UIType", "screen"}, {"UIAction", "open"}, {"UIName", parameters.at("Screen")}}};
}

// Memberships that the store renews have events of their own.
auto SubscriptionEvent(const char* plainName) {
  // The test is asked for each event, not once when the registry is built.
  return [=](const std::string& name, const Json& parameters) {
    const bool renewed = ABTestSubscriptions::IsTrueSubscriptions();
    Json made = Json::object();
    // In the plain form one name covers two events and isTrial tells them apart:
    // subscription_TrialStarted gives subscriptionStarted with true, subscription_Purchased with
    // false.
    if (!renewed) made["isTrial"] = name.starts_with("subscription_Trial");
    // string_view compares the text, where two const char* would compare addresses. Cancellations
    // must not reach the lookup, as they are sent without a productId.
    if (std::string_view(plainName) == "subscriptionStarted") made["productID"] = parameters.at("productId");
    return DeltaDNAEvent{renewed ? name : plainName, std::move(made)};
  };
}

DeltaDNAEvent ScoringSystem(const std::string& name, const Json& parameters) {
  static const std::map<std::string_view, const char*> keys{{"ScoringOptInDialogAction", "scoringOptInDialogResult"},
                                                            {"DetailedScoreCheckbox", "scoringCheckboxResult"},
                                                            {"DetailedScoreHowToPlayAction", "scoringHowToPlayResult"}};
  Json made = Json::object();
  // Without parameters the object stays empty but isn't null, so the event is still reported.
  if (!parameters.is_null()) {
    const auto key = keys.find(name);
    made[key == keys.end() ? "" : key->second] = parameters.at("Result");
  }
  return {StringExtensions::ToCamelCase(name), std::move(made)};
}

DeltaDNAEvent RevampedSale(const std::string& name, const Json& parameters) {
  if (name == "tournamentOfferPurchased") return {name, parameters};
  // value throws on null, so null parameters become an empty object and both fields read Unknown.
  const Json known = parameters.is_null() ? Json::object() : parameters;
  // OfferV2Purchased without its first seven characters gives Purchased.
  return {"offersV2",
          {{"offersEventType", name.substr(std::string_view("OfferV2").size())},
           {"offersOfferType", known.value("Type", Json("Unknown"))},
           {"productID", known.value("Product", Json("Unknown"))}}};
}

DeltaDNAEvent DailyWheelRewards(const std::string&, const Json& parameters) {
  Json made = Json::object();
  for (auto& [key, count] : parameters.items()) made[StringExtensions::ToCamelCase(key)] = count;
  return {"dailyWheelRewards", std::move(made)};
}

// Returns the text paired with value, or throws when none fits. The choices may be a temporary,
// since the result points to a literal and not into the array.
template <size_t N>
const char* Chosen(const Json& value, const std::pair<const char*, const char*> (&choices)[N]) {
  for (auto& [name, chosen] : choices)
    if (value == name) return chosen;
  throw std::invalid_argument("unexpected " + value.dump());
}
// Type picks the event's name and isn't sent as a parameter, so a new offer type needs an entry
// here before it can be reported.
DeltaDNAEvent MonetizeClubOfferConsumed(const std::string&, const Json& parameters) {
  const char* name = Chosen(parameters.at("Type"), {{"NewPlayer", "monetize_Club_NewPlayOffer_Consumed"},
                                                    {"Resubscribe", "monetize_Club_ResubPlayerOffer_Consumed"}});
  return {name,
          {{"monetizeClubOfferConsumeResult",
            Chosen(parameters.at("Result"), {{"Expired", "Expired"}, {"Purchased", "Purchased"}})},
           {"UILocation", parameters.at("Location")},
           {"purchaseTimeMinutes", parameters.at("PurchaseTime")},
           {"adPromoShowCount", parameters.at("AdPromoShowCount")}}};
}

// A count that is missing is reported as 0, not left out.
DeltaDNAEvent RoundSummary(const std::string&, const Json& parameters) {
  return {"roundSummary",
          {{"roundCribPoints", parameters.value("Crib", 0)},
           {"roundPlayPoints", parameters.value("Play", 0)},
           {"roundHandPoints", parameters.value("Hand", 0)},
           {"emojiCount", parameters.value("emojiCount", 0)}}};
}
DeltaDNAEvent MedalEarned(const std::string&, const Json& parameters) {
  const Json& source = parameters.at("medalsEarnedSource");
  return {"medalsEarned",
          {{"medalsEarnedCount", parameters.at("medalsEarnedCount")},
           {"medalsEarnedSource", source == "DifficultyPurchase"  ? "DIFFICULTY_PURCHASED"
                                  : source == "ChallengeComplete" ? "CHALLENGE_COLLECTED"
                                                                  : "UNKNOWN"}}};
}
}

// Each entry pairs the names it accepts with one transformer, and the first entry that accepts a
// name gets it. The pattern *Popup comes last, so exact names go before it. A name that no entry
// accepts isn't reported.
DeltaDNAEventFactory::DeltaDNAEventFactory()
    : _transformersRegistry{
          {{"FTUE_StartIntroAnimation"}, Renaming("ftueStartIntroAnimation", {})},
          {{"ftue_skip", "tutorialType", "ftueProgression", "ftueDeviatedMoves"}, Unchanged},
          {{"FTUE_LoginResult", "LoginResult"}, SocialConnect},
          {{"CreatedGame"},
           Renaming("matchStarted", {{"isFirstTimeUserExperience", "IsFTUE"},
                                     {"matchID", "GameId"},
                                     {"matchType", "GameType"},
                                     {"difficultyString", "Difficulty"},
                                     {"countType", "CountType"}})},
          {{"GoldenHand_Used", "PointDoubler_Used", "Undo_Used"}, PowerUpUsed},
          {{"Game_Abandoned"}, Renaming("matchAbandoned", {{"matchAbandonCause", "Cause"}})},
          {{"Challenge_Dialog"}, ChallengeFinishRecharging},
          {{"Difficulty_Unlocked"}, Renaming("difficultyUnlocked", {{"difficultyString", "difficulty"}})},
          {{"Ad_InterstitialConsumed", "VideoWatched"}, AdShow},
          {{"Store_Visited"}, Renaming("storeViewed", {{"storeType", "StoreType"}, {"storeResult", "Result"}})},
          {{"ReviewMe"}, Renaming("reviewMe", {{"reviewMeTrigger", "Trigger"}, {"reviewMeResult", "Result"}})},
          {{"Game_GameOver"}, MatchSummary},
          {{"fb_mobile_level_achieved"}, LevelUp},
          {{"Challenge_Start", "Challenge_Started", "challenge_started"},
           [](const std::string&, const Json& parameters) {
             // Without a text id the event still goes out, only without challengeID.
             return DeltaDNAEvent{"challengeStart", {{"challengeID", TextOr(parameters, "id")}}};
           }},
          {{"Challenge_Skipped", "Challenge_Complete"}, ChallengeComplete()},
          {{"DailyGoal_CompletionRate"}, DailyGoalResult},
          {{"daily_goal_started"}, DailyGoalStarted},
          {{"Tournament_Result"}, TournamentResult},
          {{"FTUE_skill_question"}, Renaming("ftueSkillQuestion", {{"ftueSkillQuestionResult", "Result"}})},
          {{"FTUE_LoginDisplayed"}, Renaming("ftueLoginDisplayed", {})},
          {{"Screen_Opened", "uiInteraction"}, UiInteraction},
          {{"subscription_TrialCancelled", "subscription_Cancelled"}, SubscriptionEvent("subscriptionCancelled")},
          {{"subscription_TrialStarted", "subscription_Purchased"}, SubscriptionEvent("subscriptionStarted")},
          {{"ScoringOptInDialogAction", "SkipDetailedScoring", "DetailedScoreCheckbox", "DetailedScoreHowToPlayAction"},
           ScoringSystem},
          {{"OfferV2Purchased", "OfferV2Presented", "OfferV2Granted", "OfferV2Expired", "OfferV2Canceled",
            "tournamentOfferPurchased"},
           RevampedSale},
          {{"DailyWheelSpin"},
           Renaming("dailyWheelSpin", {{"dailyWheelSpinsAll", "DailyWheelSpinsAll"},
                                       {"dailyWheelRewardedVideoSpin", "DailyWheelRewardedVideoSpin"}})},
          {{"DailyWheelRewards"}, DailyWheelRewards},
          {{"Monetize_Club_Offer_Consumed"}, MonetizeClubOfferConsumed},
          {{"CreateNameOutcome"}, Renaming("createNameOutcome", {{"createNameOutcome", "createNameOutcome"}})},
          {{"Game_RoundOver"}, RoundSummary},
          {{"Medals_Earned"}, MedalEarned},
          {{"privateRoomEnable", "roomPreRollEnabled", "pvpCoinsStartBalance", "friendInvited", "ticketAcquireFormat",
            "rematched", "matchmakingOutcome", "matchmakingOutcomeExtended"},
           Unchanged},
          {{"xpromo_impression"},
           Renaming("xpromoImpression", {{"result", "Result"}, {"creative", "Creative"}, {"placement", "Placement"}})},
          {{"*Popup"}, Unchanged},
      } {}

bool DeltaDNAEventFactory::Transformer::SupportsName(std::string_view name) const {
  // An asterisk in front stands for any beginning: *Popup accepts RatePopup but not PopupRate.
  // Other names must match in full, case included.
  return std::ranges::any_of(SupportedInputEvents, [&](auto supported) {
    return supported.starts_with('*') ? name.ends_with(supported.substr(1)) : name == supported;
  });
}

std::optional<DeltaDNAEvent> DeltaDNAEventFactory::CreateEvent(const std::string& genericName,
                                                               const Json& genericParameters) const {
  const auto transformer =
      std::ranges::find_if(_transformersRegistry, [&](auto& one) { return one.SupportsName(genericName); });
  if (transformer == _transformersRegistry.end()) return {};
  auto event = transformer->transform(genericName, genericParameters);
  // Null here is a transformer's sign to drop the event, while an empty object passes.
  if (event.Parameters.is_null()) return {};
  // Only the top level is filtered; nulls inside nested values stay.
  Json known = Json::object();
  for (auto& [key, value] : event.Parameters.items())
    if (!value.is_null()) known[key] = value;
  event.Parameters = std::move(known);
  return event;
}
}
