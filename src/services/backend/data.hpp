#pragma once
#include <filesystem>

#include "base/archive.hpp"

namespace services {
const Json& Member(const Json& object, const std::string& name);  // null when there is none

// What the service serves and decides by: the files of assets/backend read as one.
class BackendData {
 public:
  static const BackendData& Shipped();
  BackendData() = default;
  explicit BackendData(const std::vector<std::filesystem::path>& files);
  void Override(const Json& values) { all.merge_patch(values); }

  const Json& All() const { return all; }
  const Json& Part(const char* name) const;  // null when there is none
  const Json* CatalogItem(const std::string& item, std::string* catalog = nullptr) const;
  Json Catalog(const std::string& version) const;  // as clients read it; empty: the main one
  Json TitleData() const;                          // each entry as a JSON text
  const std::vector<std::string>& Problems() const { return problems; }

  static constexpr const char* MainCatalog = "v1.3.0";

 private:
  void Join(Json& into, const Json& from, const std::string& path);
  Json all = Json::object();
  std::vector<std::string> problems;
};
}
