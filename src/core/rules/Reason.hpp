#pragma once
#include <concepts>
#include <string>
#include <string_view>

#include "base/archive.hpp"

namespace cribbage {
// The words for a score. Nearly all are known texts, and then only a pointer is kept: moves are made by the million.
class Reason {
 public:
  Reason() = default;  // none
  consteval Reason(const char* literal) : known(literal) {}
  Reason(const std::string& words) : own(base::New<Words>(words)) {}
  // A text that lives as long as the program, such as an entry of a static table.
  static Reason Lasting(const std::string& words) {
    Reason reason;
    reason.known = words.c_str();
    return reason;
  }

  explicit operator bool() const { return known || own; }
  std::string_view View() const { return own ? std::string_view(own->text) : known ? known : ""; }
  operator std::string() const { return std::string(View()); }
  void Member(base::Archive& a, const char* name);
  bool operator==(const Reason& other) const { return View() == other.View(); }
  bool operator==(const char* other) const { return View() == other; }

 private:
  struct Words : base::Counted {
    explicit Words(const std::string& text) : text(text) {}
    std::string text;
  };
  const char* known = nullptr;
  base::Ptr<Words> own;
};
}
