#include "app/localization/GameLocale.hpp"

#include "base/log.hpp"
#include "base/unicode.hpp"
#include "engine/files.hpp"

namespace cribbage {
void GameLocale::Fields(Archive& a) {
  a("language", language), a("cultureCode", cultureCode), a("stringTable", stringTable), a("assetTable", assetTable);
}

std::string GameLocale::RawStringTable() const {
  if (stringTable.empty()) return {};
  return engine::ReadFile(engine::AssetPath("texts/" + stringTable + ".csv")).value_or("");
}
const GameLocale::Dictionary& GameLocale::StringTable() {
  if (!loaded) Load();
  return stringDictionary;
}
const GameLocale::Dictionary& GameLocale::AssetTable() {
  if (!loaded) Load();
  return assetDictionary;
}

void GameLocale::Load() {
  loaded = true;
  ReadStrings(RawStringTable());
  assetDictionary.clear();
  for (auto& [key, asset] : assetTable)
    if (!key.empty() && !assetDictionary.emplace(key, asset).second)
      LogError("Failed to add asset key '{}', already exists", key);
}

void GameLocale::ReadStrings(std::string_view csv) {
  stringDictionary.clear();
  for (size_t index = 0; !csv.empty(); ++index) {
    const auto end = std::min(csv.find_first_of("\r\n"), csv.size());
    if (end > 0) AddLine(index, csv.substr(0, end));
    csv.remove_prefix(std::min(csv.size(), end + (csv.substr(end, 2) == "\r\n" ? 2 : 1)));
  }
}

static void ReplaceAll(std::string& text, std::string_view from, std::string_view to) {
  for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size()) text.replace(at, from.size(), to);
}
static std::string Cleaned(std::string_view value) {
  if (value.starts_with('"')) value.remove_prefix(1);
  if (value.ends_with('"')) value.remove_suffix(1);
  std::string text(value);
  ReplaceAll(text, "\"\"", "\"");
  ReplaceAll(text, "\\n", "\n");
  return Composed(text);
}

void GameLocale::AddLine(size_t index, std::string_view line) {
  const auto comma = line.find(',');
  if (comma == line.npos) return LogWarning("Non-empty CSV line found missing ','");
  const auto key = Upper(line.substr(0, comma));
  const auto value = line.substr(comma + 1);
  if (key.empty() && value.empty()) return;
  if (key.empty()) return LogError("String Table: blank key on line {} : '{}'\n in file {}", index, line, stringTable);
  if (!stringDictionary.emplace(key, Cleaned(value)).second) LogError("Failed to add key '{}', already exists ", key);
}
}
