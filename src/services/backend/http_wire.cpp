#include "engine/http.hpp"
#include "services/backend/wire.hpp"

namespace services {
class HttpWire final : public BackendWire, public engine::RoutineOwner {
 public:
  explicit HttpWire(std::string address) : address(std::move(address)) {}
  ~HttpWire() override { StopEverything(); }
  void Send(std::string letter, Answer answer) override { Carry(std::move(letter), std::move(answer)).Forget(); }

 private:
  engine::Task<> Carry(std::string letter, Answer answer) {
    const auto response = co_await engine::SendHttp({.method = "POST",
                                                     .url = address,
                                                     .body = std::move(letter),
                                                     .headers = {{"Content-Type", "application/json"}},
                                                     .silence = 4,
                                                     .isConfidential = true});
    // From 500 on a proxy says that the service is away: it may have been there a moment ago.
    const bool isAnswered = response.status != 0 && response.status < 500;
    answer(isAnswered ? std::optional(response.body) : std::nullopt, response.wasSent);
  }
  const std::string address;
};
std::unique_ptr<BackendWire> OpenHttpWire(const std::string& address) { return std::make_unique<HttpWire>(address); }
}
