#pragma once
#include <deque>
#include <map>

#include "app/Singletons.hpp"
#include "engine/photo.hpp"

namespace cribbage::Facebook {
// Pictures of any players, each loaded once, one after the other. One that failed isn't asked for again.
class FacebookAvatarManager : public SingletonComponent<FacebookAvatarManager> {
 public:
  using Callback = std::function<void(const engine::Photo& picture, const std::string& userID)>;
  void LoadAvatar_128(const std::string& userID, Callback callBack) { LoadPicture(userID, std::move(callBack), 128); }
  void LoadPicture(const std::string& userID, Callback callBack, int size);

 private:
  engine::Routine LoadWaiting();
  std::map<std::string, engine::Photo> _imageCache;  // by their queries, also the failed ones
  std::map<std::string, std::vector<Callback>> _loadingAvatars;
  std::map<std::string, std::string> _fbUIDByAvatarURL;
  std::deque<std::string> _loadingProcess;
};
}
