#include "services/relay/launch.hpp"

#include <spawn.h>

#include "services/relay/wire.hpp"

namespace services {
void LaunchRelay() {
  std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "relay", folder = RelayFolder();
  // Of its own session: it serves others, too, when this game ends.
  posix_spawnattr_t apart;
  posix_spawnattr_init(&apart);
  posix_spawnattr_setflags(&apart, POSIX_SPAWN_SETSID);
  char* words[] = {program.data(), folder.data(), nullptr};
  posix_spawn(nullptr, program.c_str(), nullptr, &apart, words, environ);
  posix_spawnattr_destroy(&apart);
}
}
