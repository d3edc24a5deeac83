#include "analytics/consent/ConsentServiceManager.hpp"

#include "engine/preferences.hpp"

namespace cribbage {
using engine::Preferences;
static constexpr auto LEGACY_DIALOG_STATE_KEY = "MAX_DIALOG_SHOWN";
static constexpr int kGiven = 42;

// FIXME: asks for nothing yet.
void ConsentServiceManager::ShowConsentFlowByPlace(std::string_view) {}
void ConsentServiceManager::PromptConsentFlowEvent() {}

bool ConsentServiceManager::HasGdprConsent() { return Preferences::Int(LEGACY_DIALOG_STATE_KEY) == kGiven; }
void ConsentServiceManager::SetHasGdprConsent(bool given) {
  Preferences::Set(LEGACY_DIALOG_STATE_KEY, given ? kGiven : 0);
}
}
