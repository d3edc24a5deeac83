#pragma once
#include <chrono>
#include <string>

#include "base/namespace.hpp"

namespace base {
using Utc = std::chrono::sys_time<std::chrono::milliseconds>;

// "2026-12-22T19:30:07.123Z"; reading takes it without the fraction and with a zone's offset too.
std::string ToIso(Utc time);
bool FromIso(const std::string& text, Utc& time);
}
