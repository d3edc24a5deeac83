#include "app/StorageManager.hpp"
#include "engine/template.hpp"

namespace cribbage {
// Remembers that a screen was reached, without code of the screen's own.
class LocalFlagSetter : public engine::Component {
 public:
  std::string flagName;
  FIELDS(Component, flagName)

 private:
  void FirstFrame() override { StorageManager::SetLocalFlag(flagName, true); }
};
REGISTER(LocalFlagSetter)
}
