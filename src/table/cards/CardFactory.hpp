#pragma once
#include "app/Service.hpp"

namespace cribbage {
// Makes card views and keeps their faces for the next game.
// FIXME: there are no card views yet.
class CardFactory : public ReadyService {
 public:
  static void Clear() {}
};
}
