#pragma once
#include "app/AppSettings.hpp"
#include "engine/screen.hpp"

namespace cribbage {
struct Constants {
  static constexpr float floatZero = 0.0001f;
  static std::string TermsLink() { return AppSettings::Text("termsLink"); }
  static std::string PrivacyPolicyLink() { return AppSettings::Text("privacyPolicyLink"); }
  static bool IsLowAspectRatio() { return engine::TheScreen().Size().x / engine::TheScreen().Size().y <= 1.5f; }
};
}
