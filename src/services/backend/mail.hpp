#pragma once
#include "services/backend/acquaintance.hpp"

namespace services {
BackendReply Failure(BackendCode code, const char* why);

// Brings requests to their accounts and the answers back: to a service elsewhere one letter at a time. What comes
// meanwhile goes with the next one. A lost letter goes again first, so that no older answer ever follows a newer one.
class Mail : public engine::RoutineOwner {
 public:
  struct Errand {
    BackendRequest request;
    std::function<void(BackendReply)> answer;
    std::function<bool()> isWanted;  // a lost one that nobody waits for any more doesn't go again
    bool wasSent = false;
  };
  Mail(std::unique_ptr<BackendWire> wire, std::shared_ptr<Acquaintance> elsewhere);
  void Send(Errand errand);
  const ServiceFacts& Service() const { return service; }

 private:
  void Hand(Errand errand);
  void Deliver();
  void Receive(const std::optional<std::string>& text, bool reached, bool onlyAsked, double sent);
  void Lose(bool reached);
  void AnswerAll(BackendCode code, const char* why);
  void GoBy(const ServiceFacts& heard, double sent);
  engine::Task<> DeliverLater();

  const std::unique_ptr<BackendWire> wire;
  const std::shared_ptr<Acquaintance> elsewhere;  // null with the accounts of this machine
  const std::shared_ptr<int> life = std::make_shared<int>();
  ServiceFacts service;
  std::vector<Errand> sent, waiting;
  bool isBusy = false, hasAnswered = false;
};
}
