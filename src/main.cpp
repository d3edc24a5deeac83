#include "engine/window.hpp"

int main(int count, char** words) {
  // FIXME: starts a trial screen until the game has its first scene.
  return engine::RunWindow({.title = "Cribbage"}, count > 1 ? words[1] : "SampleLobby");
}
