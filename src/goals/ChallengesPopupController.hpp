#pragma once
#include <string>

#include "ui/InertPopup.hpp"

namespace cribbage {
// FIXME: no challenges dialog yet.
class ChallengesPopupController : public InertPopup<6> {
 public:
  explicit ChallengesPopupController(std::string = {}) {}
};
}
