#pragma once
#include "base/date.hpp"
#include "goals/TaskCounter.hpp"

namespace cribbage {
ENUMERATION(ChallengeState, Initialized, Charging, Available, Started, Completed, Collected)

// The task that a player is at. Each kind counts something else; "ChallengeUpdated" tells whenever it has changed.
class ActiveChallenge : public TaskCounter {
 public:
  static constexpr auto CHALLENGE_SKIPPED_FLAG = "ChallengeSkipped",
                        RECHARGE_TIME_DECREASED_BY_CLUB_FLAG = "rechargeDecreased_club";
  static Ptr<ActiveChallenge> CreateChallenge(const Challenge& challenge);  // it may have begun already

  std::string challengeId;
  ChallengeState state = ChallengeState::Initialized;
  Utc availableTimeStamp{};  // while charging: its end
  std::vector<std::string> flags;

  const Challenge* challenge() const;  // null when the title data has it no more
  int count() const;
  float progress() const;
  std::string progressString() const;

  void StartCharging();
  void Start();
  void Complete(bool skip);  // skipped: by coins or a video
  void MarkCollected();      // it pays no more
  void CompleteRecharge(int cost);
  void AccelerateChargeTime(std::chrono::milliseconds timeToSubtract);
  void ChallengeLoaded();
  virtual void Update();

  std::chrono::milliseconds chargeTimeRemaining() const;
  float chargeTimeRemainingPercent() const;
  int originalCostToComplete() const;
  int costToComplete() const;  // to end the charge now
  bool IsDiscounted() const;
  bool Skipped() const { return IsFlagSet(CHALLENGE_SKIPPED_FLAG); }
  void SetFlag(const std::string& flagId);
  bool IsFlagSet(const std::string& flagId) const;
  void SendUpdatedNotification();
  void Fields(Archive& a) override;

 protected:
  virtual const char* CounterName() const { return "counter"; }  // in what is stored
  virtual void LoadNotifications();
  virtual void Counted() {}
  virtual int Target() const;
  void Add(int value) override;
  void Reset() override;

 private:
  void SetState(ChallengeState newState);
  void HandleState();
  std::optional<CountedTask> Task() const override;
  bool CountsIn(const GameBoard& board) const override;
  void OnSubscriptionsUpdated();
};
}
