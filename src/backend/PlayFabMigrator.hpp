#pragma once
#include "base/archive.hpp"

namespace cribbage {
// Progress that older versions kept on the device; a login hands it over once.
struct PlayFabMigrator {
  static bool IsMigrationRequired();
  static std::optional<Json> GetMigrationParameters();
  static void CompleteMigration();
};
}
