#include <gtest/gtest.h>

#include "base/temporary_folder.hpp"
#include "engine/files.hpp"
#include "engine/workers.hpp"

// No test reads or writes what the player of this machine keeps.
struct OwnDataFolder : testing::Environment {
  void SetUp() override {
    setenv("SDL_NO_SIGNAL_HANDLERS", "1", 1);  // a hanging test can be stopped
    hours = std::make_unique<engine::WorkingHours>();
    folder = std::make_unique<base::TemporaryFolder>();
    engine::SetDataFolder(folder->path);
  }
  void TearDown() override { hours.reset(), folder.reset(); }
  std::unique_ptr<engine::WorkingHours> hours;
  std::unique_ptr<base::TemporaryFolder> folder;
};
static auto* const ownDataFolder = testing::AddGlobalTestEnvironment(new OwnDataFolder);
