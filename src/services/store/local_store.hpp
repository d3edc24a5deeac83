#pragma once
#include <string>

namespace services {
// The phone's store on this machine. It asks with a sheet, takes no money and keeps its own book.
struct LocalStore {
  static inline std::string answer;                // the button that presses itself; empty: the player answers
  static void Answer(const std::string& word);     // accept, cancel, pending or fail; throws for anything else
  static inline std::string prices = "${}.{:02}";  // as it writes dollars and cents
  static inline bool isOffline = false;            // it can't start then
  static inline double lookAgain = 1;              // seconds between two looks for what was approved elsewhere
};
// For the back end, on any thread: whether the store has written that receipt.
bool IsGenuineReceipt(const std::string& receipt, const std::string& signature);
}
