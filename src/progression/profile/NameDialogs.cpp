#include "progression/profile/NameDialogs.hpp"

#include "app/utils/Extensions.hpp"
#include "progression/profile/ChangePortraitDialog.hpp"

// FIXME: these dialogs don't open yet.
namespace cribbage {
void CreateRandomNameDialog::Show(std::function<void()> completionHandler) {
  EventExtensions::SafeInvoke(completionHandler);
}
void ChangeNameDialog::Show(bool, std::function<void()> completionHandler) {
  EventExtensions::SafeInvoke(completionHandler);
}
void ChangeNameConfirmDialog::Show(const std::string&, ChangeNameType, NamePopupType,
                                   std::function<void()> completionHandler) {
  EventExtensions::SafeInvoke(completionHandler);
}
}
