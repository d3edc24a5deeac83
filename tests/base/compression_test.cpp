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

struct Packing {
  const char* name;
  std::string (*pack)(std::string_view);
  std::string (*unpack)(std::string_view);
};
static const Packing kPackings[] = {
    {"LZF", PackLzf, UnpackLzf}, {"deflate", PackDeflate, UnpackDeflate}, {"Base64", ToBase64, FromBase64}};

TEST(Packings, EveryTextComesBack) {
  Random random(3);
  for (auto& [name, pack, unpack] : kPackings)
    for (int size : {0, 1, 2, 5, 100, 5000, 300000})
      for (int letters : {1, 4, 256}) {
        std::string text;
        for (int i = 0; i < size; ++i) text += char(random.Range(0, letters));
        EXPECT_TRUE(unpack(pack(text)) == text) << name << " " << size << " " << letters;
      }
  EXPECT_LT(PackLzf(std::string(10000, 'x')).size(), 200u);
}

TEST(Packings, DamagedTextsNeverCrash) {
  Random random(5);
  std::string text;
  for (int i = 0; i < 500; ++i) text += "card " + std::to_string(random.Range(0, 52));
  for (auto& [name, pack, unpack] : kPackings) {
    const auto packed = pack(text);
    for (int i = 0; i < 5000; ++i) {
      auto damaged = packed.substr(0, size_t(random.Range(1, int(packed.size()) + 1)));
      for (int bytes = random.Range(1, 4); bytes > 0; --bytes)
        damaged[size_t(random.Range(0, int(damaged.size())))] ^= char(random.Range(1, 256));
      try {
        unpack(damaged);
      } catch (const std::runtime_error&) {
      }
    }
  }
}

TEST(Packings, UnpackNoMoreThanTheyMay) {
  const std::string huge(kMostUnpacked + 1, 'x');
  EXPECT_THROW(UnpackLzf(PackLzf(huge)), std::runtime_error);
  EXPECT_THROW(UnpackDeflate(PackDeflate(huge)), std::runtime_error);
}
}
