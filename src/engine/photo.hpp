#pragma once
#include <memory>

namespace engine {
struct Bitmap;

// A picture that only came while the game runs: a player's photo, a view of the table. Copies share it.
class Photo {
 public:
  Photo() = default;
  explicit Photo(Bitmap taken);
  explicit operator bool() const { return bool(bitmap); }
  const Bitmap& Pixels() const { return *bitmap; }
  long Id() const { return id; }

 private:
  std::shared_ptr<const Bitmap> bitmap;
  long id = 0;  // an address would be used again
};
}
