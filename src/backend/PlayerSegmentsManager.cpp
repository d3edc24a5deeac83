#include "backend/PlayerSegmentsManager.hpp"

#include "app/NotificationManager.hpp"
#include "backend/PlayFabShared.hpp"
#include "engine/template.hpp"

namespace cribbage {
REGISTER(PlayerSegmentsManager)

void PlayerSegmentsManager::AfterCreate() {
  NotificationManager::AddObserver(this, PlayFabManager::OnClientLoginNotification, &PlayerSegmentsManager::Load);
}
void PlayerSegmentsManager::Load() {
  using Result = GetPlayerSegmentsResult;
  PlayFabClient::Call<Result>("GetPlayerSegments", Json::object(),
                              [self = engine::Ref(*this)](const Result* result, const PlayFabError* error) {
                                if (!self) return;
                                if (error)
                                  LogError("Can't get player segments {}", error->ErrorMessage);
                                else
                                  self->segments = result->Segments;
                                self->SegmentsAreRedy();
                              });
}
void PlayerSegmentsManager::SegmentsAreRedy() {
  ready = true;
  for (auto& callBack : std::exchange(waiting, {})) Guarded("a wait for segments", callBack);
}
void PlayerSegmentsManager::WaitingSegmentsFromServer(Callback callBack) {
  if (ready) return callBack();
  waiting.push_back(std::move(callBack));
}
bool PlayerSegmentsManager::CheckOnSegmentByName(const std::string& segmentName) const {
  return std::any_of(segments.begin(), segments.end(), [&](auto& segment) { return segment.Name == segmentName; });
}
}
