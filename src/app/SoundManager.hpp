#pragma once
#include <functional>
#include <string_view>

#include "app/Service.hpp"

namespace cribbage {
// Short sound effects by name.
class SoundManager : public IInitializableService {
 public:
  engine::Task<> Initialize() override;
  // The callback runs once the sound's length has passed; a sound that can't be played calls nothing.
  static void PlaySound(std::string_view identifier, std::function<void()> callback = {});
};
}
