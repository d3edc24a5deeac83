#include "app/ReviewManager.hpp"

// FIXME: the prompt itself is missing: it never shows.
namespace cribbage {
engine::Task<> ReviewManager::Initialize() { return engine::Finished(); }
bool ReviewManager::IsEnabled() { return false; }
bool ReviewManager::ShouldShowReview() { return false; }
bool ReviewManager::ShowReview(std::function<void(bool)>) { return false; }
void ReviewManager::TriggerEventOccurred(const std::string&) {}
void ReviewManager::Reset() {}
}
