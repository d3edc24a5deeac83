#include "base/compression.hpp"

#include <gtest/gtest.h>

#include "base/base64.hpp"
#include "base/random.hpp"

namespace base {
TEST(Base64, KnownTexts) {
  const std::pair<const char*, const char*> rows[] = {{"", ""},        {"f", "Zg=="},          {"fo", "Zm8="},
                                                      {"foo", "Zm9v"}, {"foobar", "Zm9vYmFy"}, {"\xff\xfe", "//4="}};
  for (auto& [bytes, text] : rows) {
    EXPECT_EQ(ToBase64(bytes), text);
    EXPECT_EQ(FromBase64(text), bytes);
  }
  for (auto* bad : {"Zg", "Zg=", "Z===", "Zm9v\n", "Zm 9", "=Zm9", "Zm-_"})
    EXPECT_THROW(FromBase64(bad), std::runtime_error) << bad;
}

TEST(Lzf, EveryTextComesBack) {
  Random random(3);
  for (int size : {0, 1, 2, 5, 100, 5000, 300000})
    for (int letters : {1, 4, 256}) {
      std::string text;
      for (int i = 0; i < size; ++i) text += char(random.Range(0, letters));
      EXPECT_EQ(UnpackLzf(PackLzf(text)), text) << size << " " << letters;
    }
  EXPECT_LT(PackLzf(std::string(10000, 'x')).size(), 200u);
}

TEST(Lzf, DamagedStreamsNeverCrash) {
  Random random(5);
  std::string text;
  for (int i = 0; i < 500; ++i) text += "card " + std::to_string(random.Range(0, 52));
  const auto packed = PackLzf(text);
  for (int i = 0; i < 3000; ++i) {
    auto damaged = packed.substr(0, size_t(random.Range(1, int(packed.size()) + 1)));
    damaged[size_t(random.Range(0, int(damaged.size())))] ^= char(random.Range(1, 256));
    try {
      UnpackLzf(damaged);
    } catch (const std::runtime_error&) {
    }
  }
}
}
