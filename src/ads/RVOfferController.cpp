/*
 * Decides when an offer is due: at the start of the app, or on the way back to the lobby after
 * enough finished games. The game-finish notification drives two counters in the player's record,
 * and the two Triggered methods weigh them and the daily counts against the config. Whoever shows
 * the offer calls ShowOffer first, which restarts the counters, and then AcceptSuccess or
 * AcceptDecline, which settles how many extra games the next one takes.
 */
#include "ads/RVOfferController.hpp"

#include <charconv>

#include "ads/ABTestReturnToLobbyOfferFrequency.hpp"
#include "app/AppController.hpp"
#include "app/DailyCount.hpp"
#include "app/NotificationManager.hpp"
#include "cloud/variables/VariableManager.hpp"

namespace cribbage {
using Variable = ABTestPredefinedVariable;

static std::string TextOf(Variable variable) { return VariableManager::GetVariable(variable, ""); }
// The whole text has to be the number: "5" gives 5, while "5 games", " 5" and an empty text give
// none.
static std::optional<int> NumberOf(const std::string& text) {
  int number = 0;
  const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
  if (read.ec != std::errc() || read.ptr != text.data() + text.size()) return {};
  return number;
}
// "[0, 1, 2]", or one number for every refusal.
static std::optional<std::vector<int>> PenaltiesOf(const std::string& text) {
  if (text.empty()) return {};
  if (const auto one = NumberOf(text)) return std::vector{*one};
  std::vector<int> list;
  if (!FromText(text, list).empty()) {
    LogError("[RVOfferRefusalPenaltyVariable][InitVariable] Error while parsing config, config: {}", text);
    return {};
  }
  // An empty list becomes {0}, since RefusalPenalty and AcceptDecline both compute size() - 1 and
  // need at least one entry.
  return list.empty() ? std::vector{0} : list;
}
RVOfferConfig RVOfferConfig::Read() {
  RVOfferConfig config;
  const auto open = TextOf(Variable::RVOfferAppOpen);
  // Takes the name or the number, "EveryDay" or "1"; text that is neither becomes 0, which is
  // None.
  const int* named = NamesOf(config.openApp).Value(open);
  config.openApp = ApplicationOpenTriggerState(named ? *named : NumberOf(open).value_or(0));
  config.baseFrequency = NumberOf(TextOf(Variable::RVOfferBaseFrequency));
  config.refusalPenalty = PenaltiesOf(TextOf(Variable::RVOfferRefusalPenalty));
  config.dailyCap = NumberOf(TextOf(Variable::RVOfferDailyCap));
  return config;
}

namespace {
struct GamesToLobby {
  int BaseFrequencyCounter = 0, RefusalPenaltyCounter = 0, RefusalPenaltyIndex = 0;
  bool IsNeedUseRefuselPenalty = false;
  void Fields(Archive& a) {
    a("BaseFrequencyCounter", BaseFrequencyCounter), a("RefusalPenaltyCounter", RefusalPenaltyCounter),
        a("RefusalPenaltyIndex", RefusalPenaltyIndex), a("IsNeedUseRefuselPenalty", IsNeedUseRefuselPenalty);
  }
};
}
static PlayerRecord<GamesToLobby> games{"GameToLobbyTrigger"};
static DailyCount offersToday{"RvOfferController"}, openOffersToday{"ApplicationOfferTrigger"};

RVOfferController::RVOfferController() {
  NotificationManager::AddObserver(this, ABTestReturnToLobbyOfferFrequency::GameFinishEvent,
                                   &RVOfferController::IncrementBaseFrequencyCounter);
}

int RVOfferController::RefusalPenalty() const {
  // The index is stored but the list comes from the config, so it can point past a list that has
  // become shorter; the last entry then applies.
  const auto& penalties = _rvOfferConfig.refusalPenalty;
  return penalties ? (*penalties)[std::min(size_t(games->RefusalPenaltyIndex), penalties->size() - 1)] : 0;
}
void RVOfferController::IncrementBaseFrequencyCounter() {
  const int wanted = _rvOfferConfig.baseFrequency.value_or(0);
  games.Change([&](GamesToLobby& mine) {
    if (mine.BaseFrequencyCounter < wanted) ++mine.BaseFrequencyCounter;
    // The game that completes the base count is counted here too, hence <= here and the strict <
    // in IsAfterGameToLobbyTriggered. With a base of 3 and a penalty of 1, the third game brings
    // the counters to 3 and 1, and 4 < 4 fails; the fourth brings 3 and 2, and 4 < 5 holds.
    if (mine.IsNeedUseRefuselPenalty && mine.BaseFrequencyCounter >= wanted &&
        mine.RefusalPenaltyCounter <= RefusalPenalty())
      ++mine.RefusalPenaltyCounter;
  });
}
bool RVOfferController::IsAfterGameToLobbyTriggered() const {
  const auto& [openApp, base, penalty, cap] = _rvOfferConfig;
  // The lobby asks before the game that he comes from is forgotten.
  const bool cameFromGame =
      AppController::State() == ApplicationState::GameInProgress ||
      (AppController::PreviousState() == ApplicationState::GameInProgress && !AppController::ActiveGame());
  if (!cameFromGame || !base) return false;
  if (cap && *cap > 0 && offersToday.Today() >= *cap) return false;
  if (!games->IsNeedUseRefuselPenalty) return games->BaseFrequencyCounter >= *base;
  return penalty && *base + RefusalPenalty() < games->BaseFrequencyCounter + games->RefusalPenaltyCounter;
}
bool RVOfferController::IsApplicationStartTriggered() const {
  if (AppController::PreviousState() == ApplicationState::ConfigSelection) return false;
  const auto& cap = _rvOfferConfig.dailyCap;
  switch (_rvOfferConfig.openApp) {
    // Without a cap there is no offer here, whereas after a game a missing cap means no limit.
    case ApplicationOpenTriggerState::EverySession: return cap && (*cap == 0 || offersToday.Today() < *cap);
    // ShowOffer adds to this count after a game as well, so such an offer also uses up the day's
    // one at the start.
    case ApplicationOpenTriggerState::EveryDay: return openOffersToday.Today() == 0;
    default: return false;
  }
}

void RVOfferController::ShowOffer() {
  games.Change([](GamesToLobby& mine) { mine.BaseFrequencyCounter = mine.RefusalPenaltyCounter = 0; });
  openOffersToday.Add();
  // Counts up to the cap and stops; with a cap of 0 or none nothing is added.
  if (offersToday.Today() < _rvOfferConfig.dailyCap.value_or(0)) offersToday.Add();
}
void RVOfferController::AcceptSuccess() {
  games.Change([](GamesToLobby& mine) { mine.IsNeedUseRefuselPenalty = false, mine.RefusalPenaltyIndex = 0; });
}
void RVOfferController::AcceptDecline() {
  const auto& penalties = _rvOfferConfig.refusalPenalty;
  // With penalties of [0, 1, 2], refusals in a row pick 0, 1, 2 and then 2 again. An accepted
  // offer starts the row anew.
  games.Change([&](GamesToLobby& mine) {
    if (!penalties)
      mine.RefusalPenaltyCounter = mine.RefusalPenaltyIndex = 0, mine.IsNeedUseRefuselPenalty = false;
    else if (!std::exchange(mine.IsNeedUseRefuselPenalty, true))
      mine.RefusalPenaltyIndex = 0;
    else
      mine.RefusalPenaltyIndex = std::min(mine.RefusalPenaltyIndex + 1, int(penalties->size()) - 1);
  });
}
}
