#pragma once
#include <gtest/gtest.h>

#include <cmath>

#include "base/text.hpp"
#include "engine/time.hpp"
#include "services/relay/client.hpp"
#include "services/relay/relay.hpp"

namespace services {
// A relay in this process, on the game's clock. The pass of the player Ann is "of Ann", or "of Ann home Annie" with the
// address that she comes from and the name that she may bear.
class TestRelay {
 public:
  ~TestRelay() {
    for (auto* wire : wires) wire->at = nullptr;  // the game ends after its test
  }
  static std::optional<RelayPass> ReadPass(const std::string& pass) {
    auto words = base::Split(pass, ' ');
    words.resize(4);
    if (words[0] != "of") return {};
    return RelayPass{.player = words[1], .name = words[3], .address = words[2]};
  }
  Relay relay{ReadPass};
  double speed = INFINITY;  // of new lines, in bytes a second to the game

  class Wire : public RelayWire {
   public:
    explicit Wire(TestRelay& at) : at(&at) {
      at.relay.Came(line, engine::TheClock().SinceStart());
      at.wires.push_back(this);
    }
    ~Wire() override {
      if (!at) return;
      std::erase(at->wires, this);
      at->relay.Lost(line);
    }
    void Send(const std::string& message) override { toRelay.push_back(message); }
    std::optional<std::string> Next() override {
      if (toGame.empty() || toGame.front().second > engine::TheClock().SinceStart()) return std::nullopt;
      auto message = std::move(toGame.front().first);
      toGame.pop_front();
      return message;
    }
    bool Broken() override { return closed && toGame.empty(); }

   private:
    friend class TestRelay;
    struct Line : RelayLine {
      explicit Line(Wire& wire) : wire(wire), speed(wire.at->speed) {}
      void Send(const std::string& message) override {
        arrival = std::max(arrival, engine::TheClock().SinceStart()) + double(message.size()) / speed;
        wire.toGame.emplace_back(message, arrival);
      }
      void Close() override { wire.closed = true; }
      Wire& wire;
      const double speed;
      double arrival = 0;
    };
    TestRelay* at;
    Line line{*this};
    std::deque<std::pair<std::string, double>> toGame;  // and when it arrives
    std::deque<std::string> toRelay;
    bool closed = false;
  };
  WireMaker MakeWire() {
    return [this] { return std::make_unique<Wire>(*this); };
  }

  // Whatever is on its way arrives.
  void Work() {
    const double now = engine::TheClock().SinceStart();
    for (size_t i = 0; i < wires.size(); ++i)
      for (auto messages = std::exchange(wires[i]->toRelay, {}); auto& message : messages)
        relay.Heard(wires[i]->line, message, now);
    relay.DropSilent(now);
  }
  void CutAll() {
    for (auto* wire : wires) relay.Lost(wire->line), wire->closed = true;
  }

 private:
  std::vector<Wire*> wires;
};
}
