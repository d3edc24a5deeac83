#include "engine/childrun.hpp"

#include <sys/wait.h>
#include <unistd.h>

#include <stdexcept>

namespace engine {
static bool Write(int to, const std::string& text) {
  for (size_t done = 0; done < text.size();) {
    const ssize_t count = write(to, text.data() + done, text.size() - done);
    if (count <= 0) return false;
    done += size_t(count);
  }
  return true;
}

// Nothing may leave the copy by an exception: its caller's copy would catch it and go on.
[[noreturn]] static void RunAndExit(const std::function<std::string()>& run, int to) noexcept {
  try {
    _exit(Write(to, run()) ? 0 : 1);
  } catch (const std::exception& error) {
    Write(to, error.what());
    _exit(1);
  }
}

ChildRun::ChildRun(const std::function<std::string()>& run) {
  int ends[2];
  if (pipe(ends) != 0) throw std::runtime_error("no pipe to a child process");
  child = fork();
  if (child == 0) RunAndExit(run, ends[1]);
  close(ends[1]);
  end = ends[0];
  if (child < 0) throw std::runtime_error("no child process");
}

std::string ChildRun::Result() {
  std::string text;
  char part[1 << 16];
  for (ssize_t count; (count = read(end, part, sizeof part)) > 0;) text.append(part, size_t(count));
  int status = 0;
  waitpid(std::exchange(child, 0), &status, 0);
  if (status != 0) throw std::runtime_error(WIFEXITED(status) && !text.empty() ? text : "crashed");
  return text;
}
ChildRun::~ChildRun() {
  close(end);
  if (child) waitpid(child, nullptr, 0);
}
}
