#pragma once
#include "app/Service.hpp"
#include "core/rules/Enums.hpp"

namespace cribbage {
class MainMenuCard;

// FIXME: muggins waits for its table; the other modes are open. Levels come with progression.
class UnlockGameModeManager : public ReadyService {
 public:
  static int UnlockLevel(GameMode mode) { return mode == GameMode::Muggins ? 10 : 0; }
  static bool IsExpUnlockMode(GameMode mode) { return UnlockLevel(mode) != 0; }
  static bool CanUnlockGameMode(GameMode) { return false; }
  static void SetToGameModeCard(MainMenuCard&) {}
  static void ClearGamemOdeCards() {}
};
}
