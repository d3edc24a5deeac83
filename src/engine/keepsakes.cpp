#include "engine/keepsakes.hpp"

#include <fcntl.h>
#include <unistd.h>

#include <atomic>
#include <deque>
#include <sstream>
#include <unordered_set>

#include "base/log.hpp"
#include "engine/files.hpp"
#include "engine/mixer.hpp"
#include "engine/task.hpp"

namespace engine {
namespace fs = std::filesystem;
namespace {
struct Header {
  int32_t w = 0, h = 0;
  Vec corner;
  uint64_t sum = 0;
};
constexpr size_t kMostBytes = 32 << 20;  // first come, first kept: a start waits for its drawings, a game hardly does
fs::path ownFolder;
std::atomic<size_t> bytesKept = 0;

std::string_view BytesOf(const Bitmap& bitmap) {
  return {reinterpret_cast<const char*>(bitmap.pixels.data()), bitmap.pixels.size() * 4};
}
uint64_t SumOf(const Drawn& drawn) {
  const Bitmap& bitmap = drawn.bitmap;
  return (Mixer() << bitmap.w << bitmap.h << drawn.corner.x << drawn.corner.y << BytesOf(bitmap)).sum;
}

// The program and all that it draws from.
uint64_t ThisVersion() {
  Mixer version;
  const auto add = [&](const fs::path& file) {
    std::error_code none;
    version << file.native() << fs::last_write_time(file, none).time_since_epoch().count();
  };
  add(fs::read_symlink("/proc/self/exe"));
  add("/usr/share/fonts/truetype");  // which fonts there are
  add(AssetPath("theme.txt"));
  for (auto& name : ArtNames()) add(ArtFile(name));
  return version.sum;
}

// Drawings of versions that nobody has started for a day go.
void Tidy(const fs::path& folder, const fs::path& own) {
  const auto now = fs::file_time_type::clock::now();
  fs::last_write_time(own, now);
  for (auto& entry : fs::directory_iterator(folder))
    if (entry.last_write_time() < now - std::chrono::hours(24)) fs::remove_all(entry.path());
  for (auto& entry : fs::directory_iterator(own)) bytesKept += entry.file_size();
}

std::optional<Drawn> Kept(const fs::path& file) {
  const int in = open(file.c_str(), O_RDONLY | O_CLOEXEC);
  if (in < 0) return {};
  const std::shared_ptr<void> closed(nullptr, [in](void*) { close(in); });
  Header header;
  if (read(in, &header, sizeof header) != ssize_t(sizeof header) || header.w <= 0 || header.h <= 0) return {};
  const off_t bytes = off_t(header.w) * header.h * 4;
  if (lseek(in, 0, SEEK_END) != off_t(sizeof header) + bytes) return {};
  Drawn drawn{Bitmap::ToBeFilled(header.w, header.h), header.corner};
  if (pread(in, drawn.bitmap.pixels.data(), size_t(bytes), sizeof header) != bytes) return {};
  if (SumOf(drawn) != header.sum) return {};
  return drawn;
}
void Keep(const fs::path& file, const Drawn& drawn) {
  const Header header{drawn.bitmap.w, drawn.bitmap.h, drawn.corner, SumOf(drawn)};
  std::string bytes(reinterpret_cast<const char*>(&header), sizeof header);
  WriteFile(file, bytes.append(BytesOf(drawn.bitmap)));
}
}

// Whoever comes first draws it: a worker, or the thread that needs it.
class Begun {
 public:
  Begun(fs::path file, std::function<Drawn()> draw) : file(std::move(file)), draw(std::move(draw)) {}
  void Work() {
    if (int waiting = 0; !state.compare_exchange_strong(waiting, 1)) return;
    Guarded("drawing ahead", [this] {
      if (auto kept = file.empty() ? std::nullopt : Kept(file))
        drawn = std::move(*kept), wasKept = true;
      else
        drawn = draw();
    });
    state = 2;
    state.notify_all();
  }
  std::shared_ptr<const Drawn> Take() {
    Work();
    state.wait(1);
    return std::make_shared<Drawn>(std::move(drawn));  // empty when it failed
  }
  bool IsDone() const { return state == 2; }
  size_t Bytes() const { return IsDone() ? drawn.bitmap.pixels.size() * 4 : 0; }
  bool wasKept = false;

 private:
  const fs::path file;
  const std::function<Drawn()> draw;
  std::atomic<int> state = 0;
  Drawn drawn;
};
static std::deque<std::pair<uint64_t, std::shared_ptr<Begun>>> begun;
static std::unordered_set<uint64_t> drawnBefore;

static fs::path FileOf(uint64_t key) {
  return ownFolder.empty() ? fs::path() : ownFolder / fmt::format("{:016x}", key);
}

// A start shows mostly what the last one did: workers read it while the rest loads.
static std::vector<uint64_t> shownAtStart;
static fs::path ListOfStart() { return ownFolder / "start.list"; }
static void ReadForStart() {
  std::istringstream keys(ReadFile(ListOfStart()).value_or(""));
  for (uint64_t key = 0; keys >> key;) {
    if (!drawnBefore.insert(key).second) continue;
    const auto job = begun.emplace_back(key, std::make_shared<Begun>(FileOf(key), [] { return Drawn(); })).second;
    RunOnWorker([job] { job->Work(); });
  }
}
static void NoteForStart(uint64_t key) {
  constexpr size_t kOfAStart = 48;
  if (shownAtStart.size() == kOfAStart) return;
  shownAtStart.push_back(key);
  if (shownAtStart.size() < kOfAStart) return;
  RunOnWorker([file = ListOfStart(), keys = fmt::format("{}", fmt::join(shownAtStart, "\n"))] {
    Guarded("noting a start's drawings", [&] { WriteFile(file, keys); });
  });
}

void KeepDrawings(const fs::path& folder) {
  ownFolder.clear(), bytesKept = 0;
  shownAtStart.clear();
  Guarded("keeping drawings", [&] {
    const fs::path own = folder / fmt::format("{:016x}", ThisVersion());
    fs::create_directories(own);
    ownFolder = own;
    ReadForStart();
    RunOnWorker([folder, own] { Guarded("tidying drawings", [&] { Tidy(folder, own); }); });
  });
}
// Copying it here would take longer than painting a frame.
static void KeepSoon(const fs::path& file, const std::shared_ptr<const Drawn>& drawn) {
  const size_t bytes = drawn->bitmap.pixels.size() * 4;
  if (file.empty() || bytesKept + bytes > kMostBytes) return;
  bytesKept += bytes;
  RunOnWorker([file, drawn] { Guarded("keeping a drawing", [&] { Keep(file, *drawn); }); });
}

static auto FindBegun(uint64_t key) {
  return std::ranges::find(begun, key, [](auto& entry) { return entry.first; });
}
bool IsDrawn(uint64_t key) {
  const auto job = FindBegun(key);
  return job == begun.end() || job->second->IsDone();
}
void ForgetDrawn(uint64_t key) { drawnBefore.erase(key); }
void DrawAhead(uint64_t key, std::function<Drawn()> draw) {
  constexpr size_t kMost = 64, kMostBytesDrawn = 4 << 20;
  if (!drawnBefore.insert(key).second) return;
  size_t bytes = 0;
  for (auto& [other, job] : begun) bytes += job->Bytes();
  if (begun.size() >= kMost || bytes > kMostBytesDrawn) begun.pop_front();
  const auto job = begun.emplace_back(key, std::make_shared<Begun>(FileOf(key), std::move(draw))).second;
  RunOnWorker([job] { job->Work(); });
}

std::shared_ptr<const Drawn> DrawOnce(uint64_t key, const std::function<Drawn()>& draw) {
  drawnBefore.insert(key);
  const fs::path file = FileOf(key);
  if (const auto job = FindBegun(key); job != begun.end()) {
    const auto ahead = job->second;
    begun.erase(job);
    if (const auto drawn = ahead->Take(); drawn->bitmap.w > 0) {
      ahead->wasKept ? NoteForStart(key) : KeepSoon(file, drawn);
      return drawn;
    }
  }
  if (file.empty()) return std::make_shared<Drawn>(draw());
  if (auto kept = Kept(file)) return NoteForStart(key), std::make_shared<Drawn>(std::move(*kept));
  using Time = std::chrono::steady_clock;
  constexpr auto kWorthKeeping = std::chrono::microseconds(200);
  const auto start = Time::now();
  const auto drawn = std::make_shared<Drawn>(draw());
  if (Time::now() - start >= kWorthKeeping) KeepSoon(file, drawn);
  return drawn;
}
}
