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

ChildRun::ChildRun(const std::function<std::string()>& run) {
  int ends[2];
  if (pipe(ends) != 0) throw std::runtime_error("no pipe to a child process");
  child = fork();
  if (child == 0) _exit(Write(ends[1], run()) ? 0 : 1);
  close(ends[1]);
  end = ends[0];
}

std::string ChildRun::Result() {
  std::string text;
  char part[1 << 16];
  for (ssize_t count; (count = read(end, part, sizeof part)) > 0;) text.append(part, size_t(count));
  int status = 0;
  waitpid(std::exchange(child, 0), &status, 0);
  if (status != 0) throw std::runtime_error("crashed");
  return text;
}
ChildRun::~ChildRun() {
  close(end);
  if (child) waitpid(child, nullptr, 0);
}
}
