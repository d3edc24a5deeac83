#include "app/SoundManager.hpp"

// FIXME: the configuration and the playing are missing: silence.
namespace cribbage {
engine::Task<> SoundManager::Initialize() { return engine::Finished(); }
void SoundManager::PlaySound(std::string_view, std::function<void()>) {}
}
