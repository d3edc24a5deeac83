#pragma once
#include <functional>

#include "base/archive.hpp"
#include "engine/component.hpp"

namespace cribbage {
// Makes links that bring a friend into the game.
class AppsFlyerUserInviteManager : public engine::Component {
 public:
  using Answer = std::function<void(const std::string&)>;
  // One of the two is called, with the link or with what went wrong. A new request takes over the answers.
  static void GenerateInviteLink(const std::string& linkID, const Json& parameters, Answer onSuccess, Answer onError);

 private:
  static void Reply(Answer& answer, const std::string& text);
  static inline Answer _onSuccessCallback, _onErrorCallback;
};
}
