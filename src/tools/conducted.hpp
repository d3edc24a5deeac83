#pragma once
#include <deque>

#include "base/event.hpp"
#include "services/relay/wire.hpp"

// A game in a process of its own that waits for the conductor after each beat, so that two of them share one time.
namespace tools {
// What one side tells the other between two beats; each word begins with a letter that says what it is.
using Words = std::vector<std::string>;
bool SendWords(int socket, const Words& words);
std::optional<Words> ReceiveWords(int socket);  // none when the other one is gone

// The game's end of it.
class Conducted {
 public:
  explicit Conducted(int socket);
  static constexpr double kFrame = .05;     // seconds
  static constexpr int kFramesOfABeat = 4;  // each wait costs a busy machine much more than a frame
  static constexpr double kBeat = kFrame * kFramesOfABeat;
  static constexpr char Connect = 'C', Hangup = 'D', Message = 'M', Broken = 'X', Order = 'O', Note = 'N';
  services::WireMaker MakeWire();
  void Tell(const std::string& note) { toSay.push_back(Note + note); }
  std::string TakeOrder();  // empty for none

 private:
  struct Wire;
  void Exchange();
  int frames = 0;
  const int socket;
  Words toSay;
  Wire* wire = nullptr;
  std::deque<std::string> orders;
  base::Subscription atFrameEnd;
};
}
