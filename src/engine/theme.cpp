#include "engine/theme.hpp"

#include "engine/files.hpp"
#include "engine/lines.hpp"

namespace engine {
Color Mixed(Color a, Color b, float t) {
  t = std::clamp(t, 0.f, 1.f);
  if (!a.a) a = {b.r, b.g, b.b, 0};  // nothing has no colour of its own
  if (!b.a) b = {a.r, a.g, a.b, 0};
  const auto mix = [t](uint8_t x, uint8_t y) { return uint8_t(float(x) + (float(y) - float(x)) * t + .5f); };
  return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)};
}

void TextStyle::ListFields(FieldList& list) {
  static const auto names = FieldNames("font, size, outline, spacing, color, low, outlineColor");
  list.Add(names, font, size, outline, spacing, color, low, outlineColor);
}
void Surface::ListFields(FieldList& list) {
  static const auto names =
      FieldNames("top, bottom, border, borderLow, line, glow, radius, width, shadow, inset, grain");
  list.Add(names, top, bottom, border, borderLow, line, glow, radius, width, shadow, inset, grain);
}

template <class M>
static std::vector<std::string> NamesIn(const M& map) {
  std::vector<std::string> names;
  for (auto& [name, value] : map) names.push_back(name);
  return names;
}
template <class M, class F>
static std::string FromTheme(const M& map, const std::string& text, const char* kind, F use) {
  const auto it = map.find(text);
  if (it == map.end()) return fmt::format("the theme has no {} '{}'{}", kind, text, Suggest(text, NamesIn(map)));
  use(it->second);
  return {};
}
bool FindColor(const std::string& text, Color& x) {
  if (const auto named = TheTheme().colors.find(text); named != TheTheme().colors.end()) {
    x = named->second;
    return true;
  }
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return false;
  char* end = nullptr;
  const unsigned long bits = std::strtoul(text.c_str() + 1, &end, 16);
  const auto u = uint32_t(text.size() == 7 ? bits << 8 | 0xff : bits);
  x = {uint8_t(u >> 24), uint8_t(u >> 16), uint8_t(u >> 8), uint8_t(u)};
  return !*end;
}
std::string Read(const std::string& text, Color& x) {
  return FromTheme(TheTheme().colors, text, "colour", [&](Color color) { x = color; });
}
std::string Read(const std::string& text, const TextStyle*& x) {
  return FromTheme(TheTheme().texts, text, "text style", [&](auto& style) { x = &style; });
}
std::string Read(const std::string& text, const Surface*& x) {
  return FromTheme(TheTheme().surfaces, text, "surface", [&](auto& surface) { x = &surface; });
}

static std::map<std::string, std::string>& ArtFiles() {
  static auto names = [] {
    std::map<std::string, std::string> found;
    for (const auto& folder : {AssetPath("pictures"), AssetPath("art")})  // made while building; drawn by hand
      if (std::filesystem::exists(folder))
        for (auto& entry : std::filesystem::recursive_directory_iterator(folder))
          if (entry.is_regular_file()) found[entry.path().stem()] = entry.path();
    return found;
  }();
  return names;
}
static std::mutex artAdded;  // while workers draw
std::string ArtFile(const std::string& name) {
  const std::lock_guard lock(artAdded);
  const auto file = ArtFiles().find(name);
  return file == ArtFiles().end() ? "" : file->second;
}
void AddArt(const std::string& name, const std::string& file) {
  const std::lock_guard lock(artAdded);
  ArtFiles()[name] = file;
}
std::vector<std::string> ArtNames() { return NamesIn(ArtFiles()); }
std::string Read(const std::string& text, Art& x) {
  if (text.empty()) return x = {}, "";
  return FromTheme(ArtFiles(), text, "picture", [&](auto&) { x.name = text; });
}

std::string Read(const std::string& text, Rich& x) {
  x = text;
  const Theme& theme = TheTheme();
  for (size_t i = 0, end = 0; (i = text.find('<', i)) != text.npos && (end = text.find('>', i)) != text.npos; i = end) {
    const auto tag = text.substr(i + 1, end - i - 1);
    Color color;
    const bool sized = tag.starts_with("size=") || tag.starts_with("font=");
    if (tag.starts_with('/') || sized || (tag.starts_with("color=") && FindColor(tag.substr(6), color))) continue;
    if (theme.colors.contains(tag) || theme.texts.contains(tag) || ArtFiles().contains(tag)) continue;
    auto known = NamesIn(theme.colors);
    for (auto& name : NamesIn(theme.texts)) known.push_back(name);
    return fmt::format("<{}> is no colour, text style or picture{}", tag, Suggest(tag, known));
  }
  return {};
}

Theme& TheTheme() {
  static Theme theme;
  static bool loaded = false;
  if (!std::exchange(loaded, true)) ReadTheme();
  return theme;
}

static void ReadColor(Color& color, const Line& line) {
  if (line.words.size() != 2 || !line.words[1].value.starts_with('#') || !FindColor(line.words[1].value, color))
    Report(line.where, line.words[0].value, "write a colour as #rrggbb or #rrggbbaa");
}
static void ReadNumber(float& number, const Line& line) {
  char* end = nullptr;
  if (line.words.size() > 1) number = std::strtof(line.words[1].value.c_str(), &end);
  if (!end || *end) Report(line.where, line.words[0].value, "write a number");
}
template <class T>
static void ReadLook(T& look, const Line& line) {
  FieldList fields(nullptr);
  look.ListFields(fields);
  for (size_t i = 1; i < line.words.size(); ++i) {
    const Word& word = line.words[i];
    auto* field = fields.Find(word.key, Field::Value);
    std::vector<std::string> known;
    for (auto& f : fields.all) known.emplace_back(f.name);
    const auto wrong =
        field ? field->read(field->at, word.value) : fmt::format("no '{}'{}", word.key, Suggest(word.key, known));
    if (!wrong.empty()) Report(line.where, line.words[0].value, wrong);
  }
}

void ReadTheme() {
  Theme& theme = TheTheme();
  const std::string file = AssetPath("theme.txt").string();
  for (auto& section : ReadLines(file).below)
    for (auto& line : section.below) {
      const auto &kind = section.words[0].value, &name = line.words[0].value;
      if (kind == "colors")
        ReadColor(theme.colors[name], line);
      else if (kind == "numbers")
        ReadNumber(theme.numbers[name], line);
      else if (kind == "texts")
        ReadLook(theme.texts[name], line);
      else if (kind == "surfaces")
        ReadLook(theme.surfaces[name], line);
      else
        Report(section.where, kind, "no such section" + Suggest(kind, {"colors", "numbers", "texts", "surfaces"}));
    }
}
}
