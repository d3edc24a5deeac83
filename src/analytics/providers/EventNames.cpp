/*
 * Translates the game's event names into those each service expects. Each row gives one event's
 * name in four columns, one per service, and each accessor builds on its first call a constant
 * instance from its column and a list of accepted prefixes. NameFor then asks the names of that
 * column first and the prefixes second, and an event found in neither gets no name, which tells
 * the provider to drop it.
 */
#include "analytics/providers/EventNames.hpp"

#include <algorithm>

#include "services/analytics/firebase.hpp"

namespace cribbage {
namespace {
// The constructor compares this by address, not by text, so rows must use this constant itself.
// Another "=" written out in a row might not be recognised and would then be sent as the name.
constexpr auto same = "=";
// The order of sentAs must match the column numbers 0 to 3 that the accessors pass. Entries left
// out at the end are null, so {same} reaches AppsFlyer alone.
struct Row {
  std::string_view eventName;
  const char* sentAs[4];  // to AppsFlyer, the maker, the back end and Firebase; null: not at all
};
constexpr auto skipped = "tutorial_dialog_skipped", completion = "af_tutorial_completion",
               visited = "IAP_store_visited";
// Game_GameOver, for example, goes to column 1 as "GameOver", to column 2 under its own name and
// to the other two not at all.
constexpr Row rows[] = {
    {"FTUE_HowToPlay_Skipp", {skipped, skipped, nullptr, skipped}},
    {"powerup_store_visited", {same, "VisitedPowerupStore", nullptr, same}},
    {"fb_mobile_level_achieved",
     {"af_level_achieved", "LevelAchieved", "Game_LevelUp", services::Firebase::EventLevelUp}},
    {"FTUE_NewGame", {completion, "CompletedTutorial", nullptr, completion}},
    {"UsedPowerup", {"used_powerup", same, nullptr, "used_powerup"}},
    {"ad_rv_completed", {same, same, nullptr, same}},
    {"ad_int_completed", {nullptr, same, nullptr, same}},
    {"used_powerup_undo", {same, nullptr, nullptr, same}},
    {"used_powerup_goldenHand", {same, nullptr, nullptr, same}},
    {"used_powerup_pointDoubler", {same, nullptr, nullptr, same}},
    {"currency_spent_instantCompleteChallenge", {same, same, nullptr, same}},
    {"currency_spent_difficultyUnlock", {same, same, nullptr, same}},
    {"currency_spent_goldenHand", {same, same, nullptr, same}},
    {"currency_spent_pointDoubler", {same, same, nullptr, same}},
    {"currency_spent_undo", {same, same, nullptr, same}},
    {"currency_spent_muggins", {same, same, nullptr, same}},
    {"currency_spent_shotgun", {same, same, nullptr, same}},
    {"currency_spent_skipChallengeTimer", {same, same, nullptr, same}},
    {"Store_Visited", {visited, visited, nullptr, visited}},
    {"eng_CrossPromo_Click", {same}},
    {"Game_RoundOver", {nullptr, "RoundOver"}},
    {"Game_GameOver", {nullptr, "GameOver", same}},
    {"Login", {nullptr, same}},
    {"RV_Offer_Result", {nullptr, same}},
    {"RV_Offer_VideoWatched", {nullptr, same}},
    {"Game_RoundOver_ScoreBreakdownTapped", {nullptr, same}},
    {"ScoringOptInDialogAction", {nullptr, same}},
    {"SkipDetailedScoring", {nullptr, same}},
    {"DetailedScoreCheckbox", {nullptr, same}},
    {"DetailedScoreHowToPlayAction", {nullptr, same}},
    {"CreateNameOutcome", {nullptr, same}},
    {"Tournament_Result", {nullptr, "tournamentResult"}},
    {"Medals_Earned", {nullptr, "medalsEarned"}},
    {"Monetize_Club_Offer_Consumed", {nullptr, same}},
    {"tournamentOfferPurchased", {nullptr, same}},
    {"xpromo_impression", {nullptr, same}},
    {"Ad_BannerShown", {nullptr, nullptr, same}},
    {"OfferPurchased", {nullptr, nullptr, same}},
    {"System_UserLanguage", {nullptr, nullptr, same}},
    {"System_UserLanguageChanged", {nullptr, nullptr, same}},
    {"Game_LeagueUp", {nullptr, nullptr, same}},
    {"PlayerJoinedABTest", {nullptr, nullptr, same}},
};
}

// The map and the prefixes hold views, not copies, which works because the rows and the accessors
// supply string literals that live as long as the program. In the body, prefixes means the
// parameter, already moved from, and not the field.
EventNames::EventNames(int column, std::vector<std::string_view> prefixes) : prefixes(std::move(prefixes)) {
  // Null entries are left out of the map, so for NameFor such an event is like one without a row,
  // and a matching prefix would still let it through.
  for (auto& [eventName, sentAs] : rows)
    if (const char* name = sentAs[column]) names[eventName] = name == same ? eventName : name;
}
const EventNames& EventNames::AppsFlyer() {
  static const EventNames names(0, {"tournament_rank_", "af_level_achieved_", "gameplay_game", "ad_rv_completed_",
                                    "d0_collectedMedal_", "model_001_value"});
  return names;
}
// A prefix also accepts the bare word itself: "rematched" passes, and so does any longer name that
// begins with it.
const EventNames& EventNames::Corvane() {
  static const EventNames names(1, {"tournament_rank_", "AB_Test_", "af_level_achieved_", "gameplay_game",
                                    "ad_rv_completed_", "d0_collectedMedal_", "privateRoomEnable", "roomPreRollEnabled",
                                    "pvpCoinsStartBalance", "friendInvited", "ticketAcquireFormat", "rematched"});
  return names;
}
const EventNames& EventNames::PlayFab() {
  static const EventNames names(2, {"AB_Test_"});
  return names;
}
const EventNames& EventNames::Firebase() {
  static const EventNames names(
      3, {"tournament_rank_", "af_level_achieved_", "gameplay_game", "ad_rv_completed_", "d0_collectedMedal_"});
  return names;
}

// An exact match wins over a prefix, because only the table can rename. For AppsFlyer,
// "fb_mobile_level_achieved" becomes "af_level_achieved", while "af_level_achieved_5" passes by
// its prefix unchanged. Upper and lower case count as different.
std::optional<std::string> EventNames::NameFor(const std::string& eventName) const {
  if (const auto known = names.find(eventName); known != names.end()) return std::string(known->second);
  const bool accepted = std::ranges::any_of(prefixes, [&](auto prefix) { return eventName.starts_with(prefix); });
  return accepted ? std::optional(eventName) : std::nullopt;
}

// Takes the parameters by value, so the caller's own stay whole for sending. It must be given the
// game's event name, not the translated one. Both keys are written for a Login even if they were
// absent.
Json EventNames::WithoutPerson(std::string_view eventName, Json parameters) {
  if (eventName == "Login")
    for (auto* key : {"identifier", "email"}) parameters[key] = "***";
  return parameters;
}
}
