#pragma once
#include <filesystem>

#include "robot/Visitor.hpp"

namespace cribbage {
// The folder's player, who is made when there is none, becomes a tester: by the back end's tag and the device's switch.
// Without the tag he has only turned the switch, as anybody can.
void MakeTester(const std::filesystem::path& data, bool isTagged = true);

// Presses every key of a page of the console, each in the middle of what happens in the game. Afterwards nothing may
// cover the screen for ever, and the game goes on.
class ConsoleTrial {
 public:
  static std::vector<std::string> Pages();
  struct Place {
    std::string name;                // "lobby", or a mode
    std::vector<std::string> words;  // what ./play takes
    std::string typed;               // stands in each field when a key is pressed
  };
  // `tester`: a folder made by MakeTester, which stays as it is.
  ConsoleTrial(std::filesystem::path tester, std::string page, Place place)
      : tester(std::move(tester)), page(std::move(page)), place(std::move(place)) {}
  struct Outcome {
    int pressed = 0, lives = 0;
    std::vector<std::string> faults;
    std::map<std::string, int64_t> brought;  // coins and goods that the account has gained
  };
  Outcome Run() const;

 private:
  const std::filesystem::path tester;
  const std::string page;
  const Place place;
};
}
