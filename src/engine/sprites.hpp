#pragma once
#include <SDL.h>

#include <unordered_map>

#include "engine/bitmap.hpp"

namespace engine {
// A drawing on the graphics card, made for one scale.
struct Sprite {
  SDL_Texture* texture = nullptr;
  int w = 0, h = 0;
  float scale = 1;
  Vec corner;
};

// Keeps what was drawn. Something that changes its scale all the time shows its last drawing, larger or smaller, and
// is drawn anew once it rests.
class Sprites {
 public:
  explicit Sprites(SDL_Renderer* renderer) : renderer(renderer) {}
  ~Sprites() { Clear(); }
  const Sprite& Get(uint64_t key, float scale, const std::function<Drawn(float scale)>& draw);
  void NextFrame();  // may drop what was not shown for long: then `generation` changes
  void Clear();
  long generation = 0;
  size_t Bytes() const { return bytes; }

 private:
  struct Family {
    std::vector<Sprite> made;
    std::vector<std::pair<float, long>> asked;  // scale, frame
    long used = 0;
  };
  const Sprite& Make(Family& family, float scale, const std::function<Drawn(float scale)>& draw);
  SDL_Renderer* renderer;
  std::unordered_map<uint64_t, Family> families;
  size_t bytes = 0;
  long frame = 0;
};
}
