/*
 * Supplies the headers that tell the service who is calling.
 */
#pragma once
#include "engine/http.hpp"

namespace cribbage {
class IRequestAuthenticator {
 public:
  virtual ~IRequestAuthenticator() = default;
  virtual engine::HttpHeaders GetAuthenticationHeaders() const = 0;
};

class BearerAuthenticator : public IRequestAuthenticator {
 public:
  std::string Token;  // empty until login; kept in memory only
  engine::HttpHeaders GetAuthenticationHeaders() const override {
    // Without a token there is no header at all, so a first login goes out without one.
    if (Token.empty()) return {};
    return {{"authorization", "Bearer " + Token}};
  }
};
}
