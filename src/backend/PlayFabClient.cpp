#include "backend/PlayFabClient.hpp"

#include "services/backend/backend.hpp"

namespace cribbage {
std::string& PlayFabClient::SessionTicket() {
  static auto& ticket = *new std::string;
  return ticket;
}

void PlayFabClient::Send(const std::string& operation, Json request, Answer answer, const std::string& number) {
  services::BackendRequest sent{.operation = operation, .arguments = std::move(request), .ticket = SessionTicket()};
  if (!number.empty()) sent.number = number;
  services::LocalBackend().Call(std::move(sent), [answer = std::move(answer)](const services::BackendReply& reply) {
    PlayFabError error;
    if (reply.error)
      error = {reply.error->code, reply.error->message, std::string(Name(reply.error->code))};
    else if (!reply.result.is_object())  // nobody knows what was done
      error = {PlayFabErrorCode::ConnectionError, "The answer can't be read", "ConnectionError"};
    else if (auto ticket = reply.result.value("SessionTicket", std::string()); !ticket.empty())
      SessionTicket() = std::move(ticket);
    answer(error.ErrorMessage.empty() ? &reply.result : nullptr, error.ErrorMessage.empty() ? nullptr : &error);
  });
}
}
