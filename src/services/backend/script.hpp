#pragma once
#include "services/backend/account.hpp"

namespace services {
// Server-side logic of a feature: SCRIPT(onLogLevelUp) { player.Change("CN", 50); return {{"ok", true}}; }
// Runs in one transaction; Refuse() undoes all of it and reaches the client as a script error.
using BackendFunction = Json (*)(Account& player, const Json& arguments);
using BackendFunctions = std::map<std::string, BackendFunction>;
BackendFunctions& Scripts();
BackendFunctions& Operations();  // what a client may ask for, besides logins and scripts

// A number from outside within its limits; refused when it is missing or beyond them.
int64_t Number(const Json& arguments, const char* name, int64_t least, int64_t most);
std::string Text(const Json& arguments, const char* name);  // refused when missing or empty

// Refuses what "grants" in the data doesn't list, and more of it than it allows a day.
void Allow(Account& player, const std::string& list, const std::string& what, int64_t count);
std::string Draw(Account& player, const std::string& tableId);  // an item of "dropTables"
bool Migrate(Account& player, const Json& old);                 // false when it was done before

inline constexpr auto kContentAddress = "ContentAddress";  // an argument that only the service itself adds
}

#define BACKEND_ENTRY(kind, name)                                                                  \
  static services::Json kind##_##name(services::Account& player, const services::Json& arguments); \
  static const bool is##kind##_##name = services::kind##s().emplace(#name, kind##_##name).second;  \
  static services::Json kind##_##name([[maybe_unused]] services::Account& player,                  \
                                      [[maybe_unused]] const services::Json& arguments)
#define SCRIPT(name) BACKEND_ENTRY(Script, name)
#define OPERATION(name) BACKEND_ENTRY(Operation, name)
