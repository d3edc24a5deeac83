#include "tools/conducted.hpp"

#include <sys/socket.h>
#include <unistd.h>

#include "engine/world.hpp"

namespace tools {
static bool Move(ssize_t (*move)(int, void*, size_t), int socket, void* bytes, size_t size) {
  for (size_t done = 0; done < size;) {
    const auto count = move(socket, static_cast<char*>(bytes) + done, size - done);
    if (count <= 0) return false;
    done += size_t(count);
  }
  return true;
}
static ssize_t Write(int socket, void* bytes, size_t size) { return send(socket, bytes, size, MSG_NOSIGNAL); }

bool SendWords(int socket, const Words& words) {
  std::string text(4, 0);
  for (auto& word : words) {
    const auto size = uint32_t(word.size());
    text.append(reinterpret_cast<const char*>(&size), 4).append(word);
  }
  const auto size = uint32_t(text.size() - 4);
  std::memcpy(text.data(), &size, 4);
  return Move(Write, socket, text.data(), text.size());
}
std::optional<Words> ReceiveWords(int socket) {
  uint32_t size = 0;
  if (!Move(read, socket, &size, 4)) return {};
  std::string text(size, 0);
  if (!Move(read, socket, text.data(), size)) return {};
  Words words;
  for (size_t at = 0; at < text.size(); at += size) {
    std::memcpy(&size, text.data() + at, 4);
    words.push_back(text.substr(at += 4, size));
  }
  return words;
}

struct Conducted::Wire : services::RelayWire {
  explicit Wire(Conducted& game) : game(game) {
    game.wire = this;
    game.toSay.push_back({Connect});
  }
  ~Wire() override {
    if (game.wire != this) return;  // the next one is open already
    game.toSay.push_back({Hangup});
    game.wire = nullptr;
  }
  void Send(const std::string& message) override { game.toSay.push_back(Message + message); }
  std::optional<std::string> Next() override {
    if (heard.empty()) return {};
    auto message = std::move(heard.front());
    heard.pop_front();
    return message;
  }
  bool Broken() override { return broken && heard.empty(); }
  Conducted& game;
  std::deque<std::string> heard;
  bool broken = false;
};

Conducted::Conducted(int socket) : socket(socket) {
  atFrameEnd = engine::TheWorld().frameEnded.Subscribe([this] { Exchange(); });
}
services::WireMaker Conducted::MakeWire() {
  return [this] { return std::make_unique<Wire>(*this); };
}
void Conducted::Exchange() {
  if (++frames % kFramesOfABeat != 0) return;
  if (!SendWords(socket, std::exchange(toSay, {}))) _exit(1);
  const auto words = ReceiveWords(socket);
  if (!words) _exit(1);
  for (auto& word : *words) {
    if (word[0] == Order) orders.push_back(word.substr(1));
    if (wire && word[0] == Message) wire->heard.push_back(word.substr(1));
    if (wire && word[0] == Broken) wire->broken = true;
  }
}
std::string Conducted::TakeOrder() {
  if (orders.empty()) return "";
  const auto order = orders.front();
  orders.pop_front();
  return order;
}
}
