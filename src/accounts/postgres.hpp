#pragma once
#include <filesystem>

#include "engine/database.hpp"

// Accounts that several services share, for `Tables::openElsewhere`. `where` is "host=..", as libpq takes it; null for
// a folder. Only the service and the tests are linked with it.
std::unique_ptr<engine::Database> OpenPostgres(const std::filesystem::path& where);
