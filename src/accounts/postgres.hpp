#pragma once
#include "engine/database.hpp"

// A connection to accounts that several services share, at "postgresql://USER@HOST/NAME". Its password stands in
// ~/.pgpass. Only what serves and looks after accounts is linked with it, never the game.
std::unique_ptr<engine::Database> OpenPostgres(const std::string& address);
