#pragma once
#include <string>

namespace cribbage {
// Where the caller was called from, as places in the program: `addr2line -Cfpe PROGRAM 1a2b3c ..` names them.
std::string StackTrace();
}
