#include "base/archive.hpp"
#include "base/random.hpp"

namespace base {
TEST(JsonParser, ReadsWhatIsJsonAndNothingElse) {
  const std::pair<const char*, const char*> sound[] = {
      {" [1, -2 ,3.5e1,true,false,null,\"\"] ", R"([1,-2,35.0,true,false,null,""])"},
      {R"("\u00e9\ud83d\ude00\n\/")", "\"\xc3\xa9\xf0\x9f\x98\x80\\n/\""},
      {"\xef\xbb\xbf{\"a\":{}}", R"({"a":{}})"},
      {R"({"a":1,"b":2,"a":3})", R"({"a":3,"b":2})"},
      {"18446744073709551615", "18446744073709551615"},
      {"-9223372036854775809", "-9.223372036854776e+18"}};
  for (auto& [text, same] : sound) {
    const auto json = ParseJson(text);
    ASSERT_TRUE(json) << text;
    EXPECT_EQ(json->dump(), same);
  }
  for (auto* text : {"",         " ",         "[1,]",        "{\"a\":1,}",   "{a:1}",
                     "[1] 2",    "01",        "1.",          ".5",           "+1",
                     "-",        "1e",        "nul",         "\"",           "\"\t\"",
                     "\"\\x\"",  "\"\\u12\"", "\"\\ud800\"", "\"\xc0\x80\"", "\"\xed\xa0\x80\"",
                     "\"\xff\"", "1e999",     "[",           "{\"a\"",       "NaN"})
    EXPECT_FALSE(ParseJson(text)) << text;
  EXPECT_TRUE(ParseJson(std::string(200, '[') + std::string(200, ']')));
  EXPECT_FALSE(ParseJson(std::string(100000, '[')));
}

TEST(JsonParser, ManyMembersTakeNoLongerEach) {
  std::string text = "{";
  for (int i = 0; i < 100000; ++i) text += fmt::format("\"{}\":{},", i / 2, i);
  text.back() = '}';
  const auto json = ParseJson(text);
  ASSERT_TRUE(json);
  EXPECT_EQ(json->size(), 50000u);
  EXPECT_EQ(json->front(), 1);
}

// Whatever becomes of a text, the library's slower parser agrees.
TEST(JsonParser, DamagedTextsAreReadAsTheLibraryReadsThem) {
  const std::string seed =
      "{\"list\":[1,-2.5e3,{\"a\":\"\\u00e9\\n\xc3\xa9\xf0\x9f\x98\x80\"},[]],\"b\":true,\"\":null}";
  constexpr std::string_view pieces = "{}[]\",:\\u0e-+.1 nulltrue\xc3\xa9\xf0\x80\xff";
  Random random(11);
  int sound = 0;
  for (int i = 0; i < 30000; ++i) {
    std::string text = seed;
    for (int changes = random.Range(1, 4); changes > 0; --changes) {
      const auto at = size_t(random.Range(0, int(text.size())));
      const char piece = pieces[size_t(random.Range(0, int(pieces.size())))];
      switch (random.Range(0, 3)) {
        case 0: text[at] = piece; break;
        case 1: text.insert(at, 1, piece); break;
        default: text.erase(at, size_t(random.Range(1, 6)));
      }
      if (text.empty()) text = "0";
    }
    const Json other = Json::parse(text, nullptr, false);
    const auto own = ParseJson(text);
    ASSERT_EQ(own.has_value(), !other.is_discarded()) << text;
    if (own) ASSERT_EQ(*own, other) << text;
    sound += own.has_value();
  }
  EXPECT_GT(sound, 1000);
}
}
