#pragma once

namespace cribbage {
// Offers the queue all that the lobby may open with. Its order decides what a player sees first.
struct MainMenuPopupInitializer {
  MainMenuPopupInitializer();
};
}
