#include <gtest/gtest.h>

#include "base/temporary_folder.hpp"
#include "engine/files.hpp"

// No test touches the data of whoever runs it.
struct OwnData : testing::Environment {
  void SetUp() override { engine::SetDataFolder(folder.path); }
  base::TemporaryFolder folder;
};
static const auto* const ownData = testing::AddGlobalTestEnvironment(new OwnData);
