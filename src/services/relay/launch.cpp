#include "services/relay/launch.hpp"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "services/relay/wire.hpp"

namespace services {
void LaunchRelay() {
  static pid_t process = 0;
  if (!noRelayFound) noRelayFound = LaunchRelay;
  if (process > 0 && waitpid(process, nullptr, WNOHANG) == 0) return;  // it is about to listen
  std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "relay", data = "--data",
              folder = RelayFolder();
  // Of its own session and with no hand on this game's files: it serves others, too, when this game ends, and whoever
  // reads what the game says waits for the last one who could.
  posix_spawnattr_t apart;
  posix_spawnattr_init(&apart);
  posix_spawnattr_setflags(&apart, POSIX_SPAWN_SETSID);
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  for (const int usual : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO})
    posix_spawn_file_actions_addopen(&files, usual, "/dev/null", O_RDWR, 0);
  posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
  char* words[] = {program.data(), data.data(), folder.data(), nullptr};
  if (posix_spawn(&process, program.c_str(), &files, &apart, words, environ) != 0) process = 0;
  posix_spawn_file_actions_destroy(&files);
  posix_spawnattr_destroy(&apart);
}
}
