#include "tools/child.hpp"

#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <stdexcept>

namespace tools {
Child::Child(std::vector<std::string> words, const std::string& program) {
  const std::filesystem::path self = "/proc/self/exe";
  const std::string path = program.empty() ? self : std::filesystem::read_symlink(self).parent_path() / program;
  int ends[2];
  if (pipe2(ends, O_CLOEXEC) != 0) throw std::runtime_error("no pipe to a child process");
  words.insert(words.begin(), path);
  std::vector<char*> arguments;
  for (auto& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  process = fork();
  if (process == 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);  // a killed command leaves nobody behind
    dup2(ends[1], STDOUT_FILENO);
    execv(path.c_str(), arguments.data());
    _exit(127);
  }
  close(ends[1]);
  // Kill would take -1 for every process there is.
  if (process < 0) throw std::runtime_error("no child process");
  told = fdopen(ends[0], "r");
}
Child::~Child() {
  Kill();
  Wait();
  std::fclose(told);
}

std::optional<std::string> Child::Line() {
  std::string line;
  for (int c; (c = std::fgetc(told)) != EOF;) {
    if (c == '\n') return line;
    line += char(c);
  }
  return {};
}
void Child::Kill() {
  if (process) kill(process, SIGKILL);
}
int Child::Wait() {
  int status = 0;
  if (process) waitpid(std::exchange(process, 0), &status, 0);
  return WIFSIGNALED(status) ? -WTERMSIG(status) : WEXITSTATUS(status);
}
}
