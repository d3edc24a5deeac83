#include "engine/keepsakes.hpp"

#include "base/temporary_folder.hpp"
#include "engine/files.hpp"
#include "engine/workers.hpp"
#include "tests/engine/run.hpp"

namespace engine {
namespace fs = std::filesystem;
struct Keepsakes : testing::Test {
  TemporaryFolder folder;
  int drawn = 0;
  uint32_t Draw(uint64_t key) {
    const auto picture = DrawOnce(key, [&] {
      ++drawn;
      return Drawn{Shaded(1000, 1000, [&](int x, int y) { return uint32_t(x * y) ^ uint32_t(key); }), {3, 4}};
    });
    EXPECT_EQ(picture->corner, (Vec{3, 4}));
    return picture->bitmap.pixels.back();
  }
  fs::path File() const {
    for (auto& entry : fs::recursive_directory_iterator(folder.path))
      if (entry.is_regular_file() && !entry.path().has_extension()) return entry.path();
    return {};
  }
};

TEST_F(Keepsakes, ADrawingIsMadeOnceAndAgainWhenItsFileIsDamaged) {
  KeepDrawings(folder.path);
  const auto pixel = Draw(7);
  RunInRealTime([&] { return !File().empty(); });
  EXPECT_EQ(Draw(7), pixel);
  EXPECT_EQ(drawn, 1);
  const auto file = File();
  auto bytes = *ReadFile(file);
  bytes[2'000'000] ^= 1;
  for (const auto& damaged : {bytes, bytes.substr(0, 1000), std::string(), std::string(50, '\xff')}) {
    WriteFile(file, damaged);
    EXPECT_EQ(Draw(7), pixel);
    RunInRealTime([&] { return !File().empty() && ReadFile(file) != damaged; });
  }
  EXPECT_EQ(drawn, 5);
}

TEST_F(Keepsakes, OlderVersionsDrawingsGo) {
  fs::create_directories(folder.path / "older");
  fs::last_write_time(folder.path / "older", fs::file_time_type::clock::now() - std::chrono::hours(30));
  KeepDrawings(folder.path);
  RunInRealTime([&] { return !fs::exists(folder.path / "older"); });
}

TEST_F(Keepsakes, WhatWasBegunAheadIsTakenOnceAndWhatFailedIsDrawnAnew) {
  Log::SetListener([](LogKind, const std::string&) {});
  std::atomic<int> ahead = 0;
  const auto draw = [&] { return ++ahead, Drawn{Bitmap(30, 20, 0xff123456), {3, 4}}; };
  for (uint64_t key = 1; key <= 40; ++key) DrawAhead(key, draw), DrawAhead(key, draw);  // the first ones are forgotten
  for (uint64_t key = 30; key <= 40; ++key) EXPECT_EQ(Draw(key), 0xff123456u);
  EXPECT_EQ(drawn, 0);
  EXPECT_LE(ahead, 40);
  DrawAhead(50, []() -> Drawn { throw std::runtime_error("no picture"); });
  Draw(50);
  EXPECT_EQ(drawn, 1);
  WaitForWorkers();  // they count here
}

TEST_F(Keepsakes, AStartReadsAheadWhatTheLastOneShowed) {
  constexpr uint64_t kFirst = 100, kLast = 147, kDamaged = 120;
  const auto show = [&](uint64_t key) {
    return DrawOnce(key, [&] { return ++drawn, Drawn{Bitmap(2, 2, uint32_t(key)), {}}; })->bitmap.pixels[0];
  };
  KeepDrawings(folder.path);
  for (uint64_t key = kFirst; key <= kLast; ++key)
    DrawAhead(key, [key] { return Drawn{Bitmap(2, 2, uint32_t(key)), {}}; }), show(key);
  WaitForWorkers();
  for (uint64_t key = kFirst; key <= kLast; ++key) show(key), ForgetDrawn(key);
  WaitForWorkers();
  EXPECT_EQ(drawn, 0);

  const fs::path own = File().parent_path();
  WriteFile(own / fmt::format("{:016x}", kDamaged), "damaged");
  KeepDrawings(folder.path);
  WaitForWorkers();
  fs::remove_all(own);
  for (uint64_t key = kFirst; key <= kLast; ++key) EXPECT_EQ(show(key), key);
  EXPECT_EQ(drawn, 1);
}
}
