#pragma once
#include <map>
#include <string>
#include <vector>

#include "app/DeviceLanguage.hpp"
#include "base/archive.hpp"

namespace cribbage {
// One language: its texts from assets/texts/TABLE.csv, and pictures that belong to it.
class GameLocale {
 public:
  struct AssetEntry {
    std::string key, asset;
    void Fields(Archive& a) { a("key", key), a("asset", asset); }
  };
  using Dictionary = std::map<std::string, std::string, std::less<>>;

  DeviceLanguage language = DeviceLanguage::Unknown;
  std::string cultureCode, stringTable;
  std::vector<AssetEntry> assetTable;
  void Fields(Archive& a);

  void Load();  // reads everything again
  std::string RawStringTable() const;
  const Dictionary& StringTable();
  const Dictionary& AssetTable();
  // A text a line, KEY,value; see tests for quotes and line breaks.
  void ReadStrings(std::string_view csv);

 private:
  void AddLine(size_t index, std::string_view line);
  Dictionary stringDictionary, assetDictionary;
  bool loaded = false;
};
}
