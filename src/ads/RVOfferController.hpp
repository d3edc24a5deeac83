#pragma once
#include <optional>
#include <vector>

#include "base/date.hpp"
#include "base/enums.hpp"
#include "engine/living.hpp"

namespace cribbage {
ENUMERATION(ApplicationOpenTriggerState, None, EveryDay, EverySession)

// The rules as the remote variables tell them; what can't be read is off.
struct RVOfferConfig {
  ApplicationOpenTriggerState openApp{};
  std::optional<int> baseFrequency;                // finished games between two offers
  std::optional<std::vector<int>> refusalPenalty;  // more games, after each refusal
  std::optional<int> dailyCap;                     // 0: as many as come
  static RVOfferConfig Read();
};

// Counts games, refusals and offers of a day, for the player who is logged in.
class RVOfferController : public engine::Living {
 public:
  RVOfferController();
  void InitOfferConfig(RVOfferConfig config) { _rvOfferConfig = std::move(config); }
  bool IsApplicationStartTriggered() const;
  bool IsAfterGameToLobbyTriggered() const;
  void ShowOffer();
  void AcceptSuccess();
  void AcceptDecline();

 private:
  void IncrementBaseFrequencyCounter();
  int RefusalPenalty() const;
  RVOfferConfig _rvOfferConfig;
};
}
