#include "app/SessionManager.hpp"

#include "app/ComponentManager.hpp"
#include "app/Singletons.hpp"
#include "app/StorageManager.hpp"
#include "services/device.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
static void Away(double seconds) {
  engine::TheWorld().SendPause(true);
  engine::TheWorld().Step(seconds);
  engine::TheWorld().SendPause(false);
}

TEST(Sessions, ALongTimeInTheBackgroundStartsANewOne) {
  engine::TheClock().Set({});
  SceneObjectCreator::AddComponentToNewSceneObject<ComponentManager>().Initialize();
  SessionManager sessions;
  StorageManager storage;
  sessions.Initialize().Forget();  // before the storage: waits for it
  EXPECT_EQ(SessionManager::SessionCount(), 0);
  storage.Initialize().Forget();
  EXPECT_EQ(SessionManager::SessionCount(), 1);
  SessionManager::RecordGameStart();
  Away(299);
  EXPECT_EQ(SessionManager::GameCount(), 1);
  EXPECT_TRUE(SessionManager::IsFirstSession());
  Away(301);
  EXPECT_EQ(SessionManager::GameCount(), 0);
  EXPECT_EQ(SessionManager::SessionCount(), 2);
  EXPECT_FALSE(SessionManager::IsNewVersion());
}

TEST(Sessions, UpdatesAreToldByTheirSize) {
  struct Row {
    const char *last, *current;
    bool isNew, minor, major;
  };
  const Row rows[] = {{"1.8.4", "1.8.4", false, false, false}, {"1.8.4", "1.8.5", true, false, false},
                      {"1.7.9", "1.8.0", true, true, false},   {"1.9.0", "2.0.0", true, true, true},
                      {"1.8", "1.9", true, true, false},       {"", "1.0", true, true, true}};
  StorageManager storage;
  storage.Initialize().Forget();
  SessionManager().Initialize().Forget();  // the very first launch
  EXPECT_EQ(StorageManager::LocalValue<std::string>("lastLaunchVersion"), services::TheDevice().facts.bundleVersion);
  for (auto& row : rows) {
    if (*row.last)
      StorageManager::SetLocalValue("lastLaunchVersion", std::string(row.last));
    else
      StorageManager::ClearLocalValues({"lastLaunchVersion"});
    services::TheDevice().facts.bundleVersion = row.current;
    SessionManager sessions;
    sessions.Initialize().Forget();
    EXPECT_EQ(SessionManager::IsNewVersion(), row.isNew) << row.last;
    EXPECT_EQ(SessionManager::IsNewMinorVersion(), row.minor) << row.last;
    EXPECT_EQ(SessionManager::IsNewMajorVersion(), row.major) << row.last;
    EXPECT_EQ(StorageManager::LocalValue<std::string>("lastLaunchVersion"), row.current);
  }
}
}
