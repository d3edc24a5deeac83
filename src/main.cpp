#include <cstdio>

int main() {
  // FIXME: opens the newest trial screen as soon as the engine draws.
  std::fputs("There is nothing to play yet.\n", stderr);
  return 1;
}
