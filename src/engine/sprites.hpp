#pragma once
#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/bitmap.hpp"

namespace engine {
// A picture where it is drawn from: on the graphics card or in memory. Its colours are multiplied by alpha.
struct Texture {
  virtual ~Texture() = default;
  int w = 0, h = 0;
  bool opaque = false;  // everywhere
};
using Uploader = std::function<std::unique_ptr<Texture>(std::shared_ptr<const Drawn> drawn)>;

// A drawing made for one scale; `corner` is its object's corner in it, in pixels.
struct Sprite {
  std::unique_ptr<Texture> texture;
  float scale = 1;
  Vec corner;
  long used = 0;        // the last frame that showed it
  Box OwnBox() const {  // in units of its object
    return {-corner.x / scale, -corner.y / scale, float(texture->w) / scale, float(texture->h) / scale};
  }
};

// On a worker, for what will soon be shown at this scale.
using Drawing = std::function<Drawn(float scale)>;
void DrawAhead(uint64_t family, float scale, Drawing draw);

// How a drawing that is missing is made: at once, or by a worker while one of another size is shown, or nothing.
enum class Haste { Now, UnlessAnother, None };

// Keeps what was drawn. Something that changes its scale all the time shows its last drawing, larger or smaller, and
// is drawn anew once it rests.
class Sprites {
 public:
  explicit Sprites(Uploader upload) : upload(std::move(upload)) {}
  // `settled` is the scale at which it will probably rest: what opens is drawn for that at once. `order` gives a
  // drawing that owns all it needs; it is only asked when there is something to draw.
  const Sprite* Get(uint64_t key, float scale, float settled, Haste haste, const std::function<Drawing()>& order);
  bool NextFrame();  // false: something was dropped that nobody had shown for long
  size_t Bytes() const { return bytes; }

 private:
  struct Family {
    uint64_t key = 0;
    std::vector<std::unique_ptr<Sprite>> made;
    std::vector<std::pair<float, long>> asked;  // scale, frame
    long used = 0;
    float coming = 0;  // the scale at which a worker draws it
  };
  const Sprite* Make(Family& family, float scale, const Drawing& draw);
  bool Rests(Family& family, float scale);
  Uploader upload;
  std::unordered_map<uint64_t, Family> families;
  size_t bytes = 0;
  size_t enoughForThisFrame = 0;  // a whole hand that comes to rest is drawn anew card by card
  long frame = 0;
};
}
