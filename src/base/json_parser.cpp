#include <charconv>
#include <unordered_map>

#include "base/archive.hpp"

// Reads JSON text. The library's own parser takes three times as long, and longer still for objects with many members.
namespace base {
namespace {
struct Malformed {};

class JsonParser {
 public:
  explicit JsonParser(std::string_view text) : at(text.data()), end(at + text.size()) {
    if (text.starts_with("\xef\xbb\xbf")) at += 3;
  }
  Json Whole() {
    Json value = Value(0);
    if (Next() != '\0' || at != end) throw Malformed();
    return value;
  }

 private:
  static constexpr int kDeepest = 200;

  char Next() {  // after blanks; zero at the end
    while (at != end && (*at == ' ' || *at == '\n' || *at == '\r' || *at == '\t')) ++at;
    return at == end ? '\0' : *at;
  }
  bool Take(char c) {
    if (Next() != c) return false;
    ++at;
    return true;
  }
  void Expect(char c) {
    if (!Take(c)) throw Malformed();
  }
  Json Word(std::string_view word, Json value) {
    if (std::string_view(at, size_t(end - at)).substr(0, word.size()) != word) throw Malformed();
    at += word.size();
    return value;
  }

  Json Value(int depth) {
    if (depth > kDeepest) throw Malformed();
    switch (Next()) {
      case '{': return Object(depth);
      case '[': return List(depth);
      case '"': return Text();
      case 't': return Word("true", true);
      case 'f': return Word("false", false);
      case 'n': return Word("null", nullptr);
      default: return Number();
    }
  }
  Json List(int depth) {
    ++at;
    Json list = Json::array();
    auto& elements = list.get_ref<Json::array_t&>();
    if (Take(']')) return list;
    do elements.push_back(Value(depth + 1));
    while (Take(','));
    Expect(']');
    return list;
  }
  Json Object(int depth) {
    ++at;
    Json object = Json::object();
    Members& members = object.get_ref<Json::object_t&>();
    if (Take('}')) return object;
    members.reserve(likelyMembers);  // objects of a list are mostly alike
    do {
      if (Next() != '"') throw Malformed();
      std::string name = Text();
      Expect(':');
      members.emplace_back(std::move(name), Value(depth + 1));
    } while (Take(','));
    Expect('}');
    likelyMembers = std::min<size_t>(members.size(), 64);
    if (HasTwins(members)) object = WithoutTwins(members);
    return object;
  }

  // As a plain list: added one by one they would be looked up one by one.
  using Members = Json::object_t::Container;
  static bool HasTwins(const Members& members) {
    if (members.size() > 16) {
      std::unordered_map<std::string_view, int> seen(members.size());
      for (auto& member : members)
        if (seen[member.first]++) return true;
      return false;
    }
    for (size_t i = 1; i < members.size(); ++i)
      for (size_t k = 0; k < i; ++k)
        if (members[i].first == members[k].first) return true;
    return false;
  }
  // The last one counts, in the place of the first.
  static Json WithoutTwins(Members& members) {
    std::unordered_map<std::string_view, size_t> last;
    for (size_t i = 0; i < members.size(); ++i) last[members[i].first] = i;
    Json object = Json::object();
    Members& kept = object.get_ref<Json::object_t&>();
    for (auto& [name, value] : members)
      if (const auto place = last.find(name); place != last.end()) {
        kept.emplace_back(name, std::move(members[place->second].second));
        last.erase(place);
      }
    return object;
  }

  std::string Text() {
    ++at;
    std::string text;
    while (true) {
      const char* start = at;
      while (at != end && *at != '"' && *at != '\\' && uint8_t(*at) >= ' ' && uint8_t(*at) < 0x80) ++at;
      text.append(start, at);
      if (at == end || uint8_t(*at) < ' ') throw Malformed();
      if (*at == '"') return ++at, text;
      if (*at == '\\')
        Escape(text);
      else
        Letter(text);
    }
  }
  void Letter(std::string& text) {  // of several bytes, in the one form that UTF-8 allows
    const uint8_t first = uint8_t(*at);
    const int more = first >= 0xc2 && first < 0xe0   ? 1
                     : first >= 0xe0 && first < 0xf0 ? 2
                     : first >= 0xf0 && first < 0xf5 ? 3
                                                     : 0;
    if (!more || end - at <= more) throw Malformed();
    for (int i = 1; i <= more; ++i)
      if ((uint8_t(at[i]) & 0xc0) != 0x80) throw Malformed();
    const uint8_t second = uint8_t(at[1]);
    if ((first == 0xe0 && second < 0xa0) || (first == 0xed && second >= 0xa0) || (first == 0xf0 && second < 0x90) ||
        (first == 0xf4 && second >= 0x90))
      throw Malformed();
    text.append(at, size_t(more) + 1);
    at += more + 1;
  }
  void Escape(std::string& text) {
    if (end - at < 2) throw Malformed();
    constexpr std::string_view letters = "\"\\/bfnrt", meant = "\"\\/\b\f\n\r\t";
    const char letter = at[1];
    at += 2;
    if (letter == 'u') return Append(text, CodePoint());
    const auto which = letters.find(letter);
    if (which == letters.npos) throw Malformed();
    text += meant[which];
  }
  uint32_t Hex() {
    uint32_t value = 0;
    if (end - at < 4 || std::from_chars(at, at + 4, value, 16).ptr != at + 4) throw Malformed();
    at += 4;
    return value;
  }
  uint32_t CodePoint() {
    const uint32_t first = Hex();
    if (first < 0xd800 || first > 0xdfff) return first;
    if (first > 0xdbff || end - at < 2 || at[0] != '\\' || at[1] != 'u') throw Malformed();
    at += 2;
    const uint32_t second = Hex();
    if (second < 0xdc00 || second > 0xdfff) throw Malformed();
    return 0x10000 + ((first - 0xd800) << 10) + (second - 0xdc00);
  }
  static void Append(std::string& text, uint32_t c) {
    if (c < 0x80) return void(text += char(c));
    const int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
    text += char((0xff00 >> (more + 1)) | (c >> (6 * more)));
    for (int i = more - 1; i >= 0; --i) text += char(0x80 | ((c >> (6 * i)) & 0x3f));
  }

  void Digits() {
    const char* start = at;
    while (at != end && *at >= '0' && *at <= '9') ++at;
    if (at == start) throw Malformed();
  }
  Json Number() {
    const char* start = at;
    if (at != end && *at == '-') ++at;
    if (at != end && *at == '0')
      ++at;
    else
      Digits();
    const char* whole = at;
    if (at != end && *at == '.') ++at, Digits();
    if (at != end && (*at == 'e' || *at == 'E')) {
      if (++at != end && (*at == '+' || *at == '-')) ++at;
      Digits();
    }
    if (at == whole) {
      int64_t negative = 0;
      uint64_t positive = 0;
      if (*start == '-' && std::from_chars(start, at, negative).ec == std::errc{}) return negative;
      if (*start != '-' && std::from_chars(start, at, positive).ec == std::errc{}) return positive;
    }
    double real = 0;
    if (std::from_chars(start, at, real).ec != std::errc{}) throw Malformed();
    return real;
  }

  const char *at, *end;
  size_t likelyMembers = 4;
};
}

std::optional<Json> ParseJson(std::string_view text) {
  try {
    return JsonParser(text).Whole();
  } catch (const Malformed&) {
    return std::nullopt;
  }
}
}
