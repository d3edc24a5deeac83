#include "debug/StackTrace.hpp"

#include <dlfcn.h>
#include <fmt/format.h>
#include <unwind.h>

namespace cribbage {
std::string StackTrace() {
  struct Trace {
    std::string text = "at";
    int left = 16;
  } trace;
  const auto note = [](_Unwind_Context* frame, void* to) {
    auto& own = *static_cast<Trace*>(to);
    Dl_info program, place;
    const auto at = reinterpret_cast<void*>(_Unwind_GetIP(frame));
    // What lies in libraries tells little.
    if (!dladdr(reinterpret_cast<void*>(&StackTrace), &program) || !dladdr(at, &place)) return _URC_NO_REASON;
    if (place.dli_fbase == program.dli_fbase)
      own.text += fmt::format(" {:x}", uintptr_t(at) - uintptr_t(program.dli_fbase));
    return --own.left > 0 ? _URC_NO_REASON : _URC_END_OF_STACK;
  };
  _Unwind_Backtrace(note, &trace);
  return trace.text;
}
}
