#pragma once
#include "ui/PresentableCanvas.hpp"

namespace cribbage {
ENUMERATION(ChangeNameType, OrdinaryChange, FtueGenerated, FtueCustom)
ENUMERATION(NamePopupType, Random, Manual)  // the dialog that a name came from

// Offers a name, which the player may keep, roll again or type over.
class CreateRandomNameDialog {
 public:
  static void Show(std::function<void()> completionHandler = {});
};
// Asks for another name; the first change is free.
class ChangeNameDialog {
 public:
  static void Show(bool isFirst, std::function<void()> completionHandler = {});
};
class ChangeNameConfirmDialog {
 public:
  static void Show(const std::string& newName, ChangeNameType changeNameType, NamePopupType namePopupCaller,
                   std::function<void()> completionHandler = {});
};
}
