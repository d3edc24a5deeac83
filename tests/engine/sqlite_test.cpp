#include "engine/sqlite.hpp"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "base/temporary_folder.hpp"

namespace engine {
// SQLite removes the log when the last one leaves. The system forgets that others are there when they close the file
// themselves, and their changes would be lost.
TEST(Sqlite, WhoeverLeavesTakesNoLogWithHim) {
  const base::TemporaryFolder folder;
  const auto file = folder.path / "one.db";
  DatabaseFile first(file);
  first.Run("CREATE TABLE all_ (one BIGINT)");
  DatabaseLog second(file);
  const pid_t visitor = fork();
  if (visitor == 0) {
    {
      DatabaseFile{file}.Run("SELECT 1 FROM all_");
    }
    _exit(0);
  }
  waitpid(visitor, nullptr, 0);
  second.Sync();
  first.Run("INSERT INTO all_ VALUES (1)");
  EXPECT_TRUE(DatabaseFile(file).Prepare("SELECT one FROM all_").Step());
}
}
