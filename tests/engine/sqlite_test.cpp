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
  int door[2];
  ASSERT_EQ(pipe(door), 0);
  const pid_t visitor = fork();  // now, while it knows of no file
  if (visitor == 0) {
    char word;
    if (read(door[0], &word, 1) == 1) DatabaseFile(file).Run("SELECT 1 FROM things");
    _exit(0);
  }
  DatabaseFile first(file);
  first.Run("CREATE TABLE things (one BIGINT)");
  DatabaseLog second(file);
  ASSERT_EQ(write(door[1], "!", 1), 1);
  waitpid(visitor, nullptr, 0);
  second.Sync();
  first.Run("INSERT INTO things VALUES (1)");
  EXPECT_TRUE(DatabaseFile(file).Prepare("SELECT one FROM things").Step());
}
}
