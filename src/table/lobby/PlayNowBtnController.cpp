#include "table/lobby/PlayNowBtnController.hpp"

#include "analytics/AnalyticsManager.hpp"
#include "app/AppController.hpp"
#include "app/AppManager.hpp"
#include "cloud/variables/Experiments.hpp"
#include "progression/LeagueManager.hpp"
#include "table/lobby/ConfigurationController.hpp"
#include "tournaments/ui/LeaderboardTableDialog.hpp"

namespace cribbage {
REGISTER(PlayNowBtnController)

PlayNowVariant PlayNowBtnController::GetButtonVariantForLocation(PlayNowLocation location) {
  static constexpr Variable variables[] = {Variable::PlayNowButtonVariantLobby,
                                           Variable::PlayNowButtonVariantLeaderboard,
                                           Variable::PlayNowButtonVariantGameOver};
  if (!IsMember(location)) throw std::out_of_range("no such place for a play-now button");
  PlayNowVariant variant;
  TryParse(VariableManager::Text(variables[size_t(location)]), PlayNowVariant::None, variant);
  return variant;
}
static int ShownVariants(PlayNowLocation location) {
  const auto supported = location == PlayNowLocation::Lobby ? PlayNowVariant::All : PlayNowVariant::Normal;
  return int(PlayNowBtnController::GetButtonVariantForLocation(location)) & int(supported);
}
bool PlayNowBtnController::PlayNowButtonsEnabledInLocation(PlayNowLocation location) {
  return ShownVariants(location) != 0;
}

bool TournamentPlayNowButtonsController::IsPlayNowOffered() {
  return PlayNowBtnController::PlayNowButtonsEnabledInLocation(PlayNowLocation::Leaderboard);
}

void PlayNowBtnController::Created() {
  const int shown = ShownVariants(location) & int(enabledForVariants);
  if (!shown) return Owner().SetActive(false);
  engine::Read(fmt::format("playnow{}", Name(PlayNowVariant(shown))), Owner().Get<Panel>()->surface);
}
void PlayNowBtnController::FirstFrame() {
  Owner().Get<Tap>()->clicked = [this] {
    AnalyticsManager::Log_PlayNowButtonPressed(Name(location));
    StartGameClassicManual();
  };
}

void PlayNowBtnController::StartGameClassicManual() {
  if (AppManager::InProgressSavedGameMode() != GameMode::None) return AppController::ResumeSavedGame();
  auto configuration = GameConfiguration::DefaultForGameType(GameMode::Classic);
  configuration.difficulty = LeagueManager::CurrentDifficulty();
  configuration.SaveDefaults();
  AnalyticsManager::Log_Tutorial_StartedNewGame(configuration);
  ConfigurationController::StartGame(configuration);
}
}
