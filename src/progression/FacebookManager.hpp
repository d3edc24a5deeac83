#pragma once
#include <string>

#include "app/Service.hpp"

namespace cribbage {
// FIXME: nobody signs in with the social network yet.
class FacebookManager : public ReadyService {
 public:
  struct User {
    std::string first_name;
  };
  static bool IsSignedIn() { return false; }
  static User CurrentUser() { return {}; }
};
}
