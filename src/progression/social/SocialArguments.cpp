#include "app/StartArguments.hpp"
#include "services/social/local_social.hpp"

namespace cribbage {
START_ARGUMENT(login, "--login NAME|cancel|fail", "answers the social networks' logins by itself") {
  services::LocalSocial::Answer(value);
}
}
