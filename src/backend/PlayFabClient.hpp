#pragma once
#include "app/records/PlayFab.hpp"

namespace cribbage {
// Carries requests to the back end's service, with the ticket of the last login. Each is answered once, in a later
// frame; once another player has logged in, with an error.
struct PlayFabClient {
  using Answer = PlayFabHandler<Json>;
  static bool IsClientLoggedIn() { return !SessionTicket().empty(); }
  static std::string& SessionTicket();  // of the player
  static std::string& RelayPass();      // lets him in where people play each other
  static std::string FormerTicket();    // of the last start, with a service elsewhere
  // One with a number may be sent again: what was done is not done twice.
  static void Send(const std::string& operation, Json request, Answer answer, const std::string& number = {});

  // The service never forgets this number.
  static void SendSurely(const std::string& operation, Json request, const std::string& number, Answer answer);

  template <class Result, class Request>
  static void Call(const std::string& operation, const Request& request, PlayFabHandler<Result> handler,
                   const std::string& number = {}) {
    const auto read = [handler = std::move(handler)](const Json* reply, const PlayFabError* error) {
      if (!handler) return;
      if (error) return handler(nullptr, error);
      Result result;
      FromJson(*reply, result);
      handler(&result, nullptr);
    };
    if constexpr (std::is_same_v<Request, Json>)
      Send(operation, request, read, number);
    else
      Send(operation, ToJson(request), read, number);
  }
};
}
