#pragma once
#include <filesystem>

#include "engine/bitmap.hpp"

// What is slow to draw is drawn once and kept for the next start. Damage, or a new version, only costs drawing it
// again.
namespace engine {
void KeepDrawings(const std::filesystem::path& folder);  // from now on; without it nothing is kept
std::shared_ptr<const Drawn> DrawOnce(uint64_t key, const std::function<Drawn()>& draw);
// What will be shown soon is drawn by a worker meanwhile; DrawOnce then takes it from there.
void DrawAhead(uint64_t key, std::function<Drawn()> draw);
bool IsDrawn(uint64_t key);      // nobody is at work on it any more
void ForgetDrawn(uint64_t key);  // it may be drawn ahead again
}
