#pragma once
#include "tournaments/TournamentRecords.hpp"
#include "ui/widgets/CountdownTimer.hpp"

namespace cribbage {
// The tournament's button in the lobby: when it begins, one's place, or that a result waits.
class LeaderBoardPopper : public Component {
 public:
  enum class PopperState { Idle, Lock, Offline };
  Ref<Picture> popperIcon, crownIcon;
  Ref<CountdownTimer> countdownTimer, waitingText;
  Ref<Label> stateText, playerScoreCountText, lockHintText;
  Ref<Object> placeViewObject, lockObject, offlineObject, waitingObject, lockHintObject, waitingHintView;
  FIELDS(Component, popperIcon, crownIcon, countdownTimer, waitingText, stateText, playerScoreCountText, lockHintText,
         placeViewObject, lockObject, offlineObject, waitingObject, lockHintObject, waitingHintView)
  void UpdateData();
  void SetLockData();
  void SetOfflineData();
  PopperState PopperStateType() const { return popperStateType; }

 protected:
  void Created() override;
  void FirstFrame() override;
  void Paused(bool background) override;

 private:
  struct Look {
    const char* log;
    std::string state{};  // empty: the countdown shows instead
    bool withPlace = false, shakes = false;
    std::optional<engine::Utc> until{};
  };
  void Show(const Look& look);
  void ShowTournamentPopup();
  void SetupWaitView();
  void ShowLockView();
  void ShowPopperInfo();
  Machine& Icon();
  PopperState popperStateType = PopperState::Idle;
  bool isPopperHintActive = false;
};

// Its size in the lobby, by an experiment that knows all such buttons.
struct LeaderboardPopperScale {
  float scaleSize = 1, layoutSpacing = 0;
  std::array<float, 4> offset{};  // left, top, right, bottom
  static LeaderboardPopperScale Current();
};

// Makes, changes and removes it.
class LeaderboardPopperController : public Component {
 public:
  engine::View leaderBoardPopperPrefab;
  Ref<Object> seasons;  // stands here while there is none
  FIELDS(Component, leaderBoardPopperPrefab, Optional(seasons))
  static Object* CreateHint(int index);
  static bool IsInLobby() { return bool(instance); }

 private:
  void FirstFrame() override;
  void Initialize(bool islockState);
  void SetupPopper(bool islockState);
  void UpdatePopper();
  void ShowSeasons();
  void CheckForShowLockedPopper();
  bool CanInitLockPopperState() const;
  engine::Routine LockPopperStateRotine();
  static inline Ref<LeaderboardPopperController> instance;
  Ref<LeaderBoardPopper> leaderBoardPopper;
};

// A word beside it.
class TournamentTutorialHighlighted : public Component {
 public:
  Ref<Label> hintText;
  FIELDS(Component, hintText)
  static Object* CreateHintObject(int index, Object& parent);
  static void DestroyHint();

 private:
  void SetupHint(int index);
  static inline Ref<TournamentTutorialHighlighted> instance;
};
}
