#pragma once
#include <functional>

#include "app/NotificationName.hpp"
#include "app/Service.hpp"
#include "base/counted.hpp"
#include "base/enums.hpp"

namespace engine {
class Object;
}
namespace cribbage {
class GameBoard;
struct GameConfiguration;

ENUMERATION(ApplicationState, Loading, LoadingFinished, MainMenu, GameInProgress, ConfigSelection)
ENUMERATION(ApplicationLaunchState, FirstLaunch, ResumeTutorialGame, GameWithProgress)

// Knows which part of the application shows and which game is played, and switches between its scenes.
class AppController : public IInitializableService {
 public:
  static constexpr NotificationName PlayerChangedNotification{"ac:playerChangedNotification"};
  engine::Task<> Initialize() override;
  static AppController* SharedController();

  static ApplicationState State();
  static ApplicationState PreviousState();
  static bool IsLoading() { return State() == ApplicationState::Loading; }
  void UpdateCurrentState(ApplicationState state);
  static cribbage::ApplicationLaunchState ApplicationLaunchState();
  static void SetApplicationLaunchState(cribbage::ApplicationLaunchState state);

  static GameBoard* ActiveGame();
  static void SetAciveGame(const Ptr<GameBoard>& board);
  static GameConfiguration* ActiveConfiguration();  // null before a mode was chosen
  static void SetConfiguration(const GameConfiguration& configuration);
  static bool IsActiveGameFirst();
  static bool IsItCurrentGameIsNew();

  static void ShowMainMenu();
  static void ShowConfiguration(const GameConfiguration& configuration);
  static void StartGame(const Ptr<GameBoard>& board);
  static void StartFirstGame(int difficulty);
  static void ResumeSavedGame();
  static void EndDecidedGame();                      // and count an open one's last move, after a kill
  static bool CanBeResumed(const GameBoard& board);  // a finished game whose end was processed can't
  static void ExitGame();
  // Each table sets this anew: there a forfeit is a move like any other. False when the table is gone.
  static inline std::function<bool(GameBoard&)> forfeitAtTable;
  static void ForfeitThroughTable(GameBoard& board);
  // A game that the start-up opens instead of the first scene.
  static void SetGameAtStart(const GameConfiguration& configuration);
  static bool StartGameAtStart();
  static void LoadMultiplayer(bool isRematch);
  static void RunAfterDelay(double delay, std::function<void()> action);
  static void DestroySceneObject(engine::Object* object);

  static bool IsDebug();  // a test build, or a player tagged as a tester
  static bool AdsDisable();
  static bool IsValidSessionForAds();
  static bool IsPaidUser();
  static bool NeedShowTutorial();
  static void SetShowTutorialRequirement(bool require);
  static bool hasCompletedFTUE();
  static int VolumeLevel();  // 0 to 3
  static void SetVolumeLevel(unsigned level);
  static void ToggleSound() { SetVolumeLevel(unsigned(VolumeLevel()) + 1); }
  static void SetNormalFramerate();
  static void SetLowFramerate();
  static void ResetApplication(bool keepsTitle = false);  // wipes what this device keeps, and ends

  // The login is tried again for as long as the process lives; the handler hears of the end of this attempt.
  engine::Task<> SetupApplicationLaunchState();
  static void StartLoginProcess(double delay, std::function<void()> handlerToRegister = {});
  static void LoginToFacebook(std::function<void(std::string error)> handler);
  static inline bool IsLoggingIn = false, IsLoggingInToFacebook = false;
  static inline double restartDelay = 5;

  static constexpr bool ChallengesEnabled = true, TimedXPBonusEnabled = true;
  static constexpr int ChallengeRechargeCost = 50, DefaultChallengeRechargeTime = 28800;
  static constexpr int64_t StartingCoinBalance = 150;
  static constexpr int StartingGoldenHandBalance = 3, LevelUpCoinReward = 10;
  static constexpr bool IsFreePlayAllowed = false, IsFTUEDiscardHelpEnabled = false;

 private:
  static engine::Task<> LoadGameBoard(Ptr<GameBoard> board);
  void OnBackendLogin();
  static engine::Ref<AppController> shared;
  ApplicationState currentState = ApplicationState::Loading, previousState = ApplicationState::Loading;
};
}
