#include "ads/OfferWallsManager.hpp"

namespace cribbage {
// FIXME: there are no offer walls yet.
engine::Task<> OfferWallsManager::Initialize() { return engine::Finished(); }
bool OfferWallsManager::IsAvailable() { return false; }
std::string OfferWallsManager::DebugProviderIdentifier() { return {}; }
engine::Task<> OfferWallsManager::PresentOfferWall() { return engine::Finished(); }
}
