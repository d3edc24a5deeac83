#pragma once

namespace cribbage {
// What something is for that opens by itself: it tells or brings something, asks for something, or sells it.
enum class Purpose { News, Wish, Sale };

// An evening belongs to the cards. After a player's first one, one thing at most opens by itself between two games and
// three on a day. One of them may ask for something, and offers are days apart. The challenges don't count, nor does
// what he has tapped.
struct Unasked {
  static bool MayOpen(Purpose purpose);
  static void HasOpened(Purpose purpose);
};
}
