#include "progression/social/FacebookAvatarManager.hpp"

#include "engine/template.hpp"
#include "progression/social/FacebookManager.hpp"

namespace cribbage::Facebook {
REGISTER(FacebookAvatarManager)

void FacebookAvatarManager::LoadPicture(const std::string& userID, Callback callBack, int size) {
  const auto query = fmt::format("/{}/picture?g&width={}&height={}&redirect=false", userID, size, size);
  _fbUIDByAvatarURL[query] = userID;
  if (const auto known = _imageCache.find(query); known != _imageCache.end()) return callBack(known->second, userID);
  auto& waiting = _loadingAvatars[query];
  waiting.push_back(std::move(callBack));
  if (waiting.size() > 1) return;
  _loadingProcess.push_back(query);
  if (_loadingProcess.size() == 1) StartRoutine(LoadWaiting());
}
engine::Routine FacebookAvatarManager::LoadWaiting() {
  while (!_loadingProcess.empty()) {
    const auto query = _loadingProcess.front(), userID = _fbUIDByAvatarURL[query];
    const auto picture = co_await FacebookManager::DownloadPicture(query);
    _imageCache[query] = picture;
    for (auto& callBack : std::exchange(_loadingAvatars[query], {}))
      Guarded("who waited for a picture", [&] { callBack(picture, userID); });
    _loadingAvatars.erase(query);
    _loadingProcess.pop_front();
  }
}
}
