#pragma once
#include <SDL.h>

#include "engine/drawlist.hpp"

namespace engine {
// Turns a list into pixels, but only when it differs from the last one. What comes first and rests is kept as one
// picture.
class Easel {
 public:
  virtual ~Easel() = default;
  virtual std::unique_ptr<Texture> Upload(std::shared_ptr<const Drawn> drawn) = 0;
  virtual std::string Name() const = 0;
  virtual PixelBox Size() const = 0;
  virtual Bitmap Capture() = 0;  // after Show

  bool Show(const DrawList& list);  // false: nothing had changed
  void Forget() { shown.clear(), layer.clear(); }

 protected:
  virtual void Start() = 0;      // an empty picture
  virtual void ShowLayer() = 0;  // or the kept one
  virtual void KeepLayer() = 0;
  virtual void Run(const DrawList& list, size_t from, size_t to) = 0;
  virtual void Present() = 0;

 private:
  size_t RestingPart(const std::vector<DrawCommand>& commands) const;
  std::vector<DrawCommand> shown, layer;
  size_t resting = 0;
  int rested = 0;
  PixelBox size;
};

std::unique_ptr<Easel> MakeGpuEasel(SDL_Renderer* renderer);   // a graphics card
std::unique_ptr<Easel> MakeSoftwareEasel(SDL_Window* window);  // none: the processor paints
std::unique_ptr<Easel> MakeSoftwareEasel(PixelBox size);       // into memory only
}
