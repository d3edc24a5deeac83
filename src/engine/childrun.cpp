#include "engine/childrun.hpp"

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <deque>
#include <sstream>
#include <stdexcept>
#include <thread>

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
  if (pipe2(ends, O_CLOEXEC) != 0) throw std::runtime_error("no pipe to a child process");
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
  const bool isKilled = WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL;
  if (isKilled) throw std::runtime_error("killed");
  if (status != 0) throw std::runtime_error(WIFEXITED(status) && !text.empty() ? text : "crashed");
  return text;
}
ChildRun::~ChildRun() {
  close(end);
  if (child) waitpid(child, nullptr, 0);
}

static std::string ResultOf(ChildRun& run, const std::string& name) {
  try {
    return run.Result();
  } catch (const std::exception& error) {
    return name + ": " + error.what();
  }
}
void InProcesses(const std::vector<std::string>& names, const std::function<std::string(size_t part)>& run,
                 const std::function<void(size_t part, const std::string& line)>& hear) {
  const size_t atOnce = std::thread::hardware_concurrency() + 4;  // some wait to be heard while the others work
  std::deque<std::unique_ptr<ChildRun>> running;
  for (size_t next = 0, heard = 0; heard < names.size(); ++heard) {
    for (; next < names.size() && running.size() < atOnce; ++next)
      running.push_back(std::make_unique<ChildRun>([&] { return run(next); }));
    std::istringstream text(ResultOf(*running.front(), names[heard]));
    running.pop_front();
    for (std::string line; std::getline(text, line);)
      if (!line.empty()) hear(heard, line);
  }
}
}
