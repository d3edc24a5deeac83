#pragma once
#include "core/rules/LeagueType.hpp"
