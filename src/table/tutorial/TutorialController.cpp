#include "table/TutorialController.hpp"

#include "table/tutorial/HowToPlayDialogController.hpp"

namespace cribbage {
void TutorialController::ShowTutorialHowToPlaySlides() { PopupManager::ShowPopup(New<HowToPlayPopup>()); }
}
