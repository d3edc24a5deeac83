#include <sys/resource.h>
#include <unistd.h>

#include <sstream>

#include "engine/files.hpp"
#include "engine/template.hpp"
#include "engine/window.hpp"
#include "engine/world.hpp"
#include "tools/bench.hpp"
#include "trial/deck.hpp"

using namespace engine;

namespace tools {
static double SecondsOfWork() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  const auto seconds = [](timeval t) { return double(t.tv_sec) + double(t.tv_usec) / 1e6; };
  return seconds(usage.ru_utime) + seconds(usage.ru_stime);
}
static long Megabytes() {
  std::FILE* file = std::fopen("/proc/self/statm", "r");
  long all = 0, resident = 0;
  if (file && std::fscanf(file, "%ld %ld", &all, &resident) != 2) resident = 0;
  if (file) std::fclose(file);
  return resident * 4 / 1024;
}

// Since the system made this process, to a hundredth of a second.
static double MillisecondsOfLife() {
  const auto words = ReadFile("/proc/self/stat").value_or("");
  std::istringstream after(words.substr(words.rfind(')') + 1));
  std::string word;
  for (int field = 3; field <= 22; ++field) after >> word;
  timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6 - std::stod(word) * 1e3 / double(sysconf(_SC_CLK_TCK));
}

static void PlayFrames(Window& window, double seconds) {
  for (double t = 0; t < seconds; t += 1 / 60.) TheWorld().Step(1 / 60.), window.Draw();
}

void BenchScreen(const std::string& driver) {
  Window window({.width = 1280, .height = 800, .hidden = true, .driver = driver});
  Object& screen = Open("SampleFull");
  TheWorld().Step(1 / 60.);
  window.Draw();
  const double first = MillisecondsOfLife();
  fmt::print("{}, 1280x800: 52 cards, 10 of them turning, 242 holes, 40 labels\n", window.Driver());
  Print("start of the process to first picture", first);
  PlayFrames(window, 6);
  std::vector<double> frames;
  for (int i = 0; i < 600; ++i) frames.push_back(Median(1, [&] { PlayFrames(window, 1 / 60.); }));
  std::sort(frames.begin(), frames.end());
  Print("a frame, median", frames[300]);
  Print("a frame, 99th percentile", frames[594]);
  fmt::print("{:60} {:6} MiB, {} of them pictures\n", "memory", Megabytes(), window.PictureBytes() >> 20);

  screen.Destroy();
  Open("SampleTable");
  PlayFrames(window, 2);
  const double before = SecondsOfWork();
  PlayFrames(window, 20);  // as many frames as a waiting game has in a minute
  fmt::print("{:60} {:9.3f} %\n", "processor time while the player thinks", (SecondsOfWork() - before) / 60 * 100);
}
}
