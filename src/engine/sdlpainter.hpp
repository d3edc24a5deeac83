#pragma once
#include "engine/painter.hpp"
#include "engine/sprites.hpp"

namespace engine {
// Writes down what a frame draws and shows it only when it differs from the last one. What came first and rests is
// kept as one picture.
class SdlPainter : public Painter {
 public:
  explicit SdlPainter(SDL_Renderer* renderer);
  ~SdlPainter() override;
  void Begin();
  bool Show();  // false: nothing had changed, nothing was drawn
  void Forget() { shown.clear(); }
  size_t Bytes() const { return sprites.Bytes(); }

  void At(const Transform& toPixels, float alpha) override;
  void Shape(Box box, const Surface& surface) override;
  void Picture(Box box, const std::string& art, Color tint) override;
  void Part(Box box, const std::string& art, Box part, Color tint) override;
  bool Text(Box box, const std::string& rich, const TextStyle& style, Color color, Align align) override;
  void Mesh(std::span<const Vertex> vertices, std::span<const int> triangles, const std::string& art) override;
  void Computed(const std::string& key, const std::function<Drawn(float scale)>& draw) override;
  void PushClip(Box box) override;
  void PopClip() override;
  void BeginGroup() override;
  void EndGroup(float alpha) override;

 private:
  struct Command {
    enum Kind : int { Copy, Mesh, Clip, Begin, End } kind = Copy;
    int first = 0, count = 0, triangles = 0;  // of a mesh
    SDL_Texture* texture = nullptr;
    SDL_FPoint corners[4]{};
    SDL_FRect part{0, 0, 1, 1};
    SDL_Rect clip{};
    SDL_Color color{255, 255, 255, 255};
    float pixelsWide = 0, pixelsHigh = 0;
    uint64_t content = 0;
    bool operator==(const Command& o) const { return std::memcmp(this, &o, sizeof o) == 0; }
  };
  Command& Add(Command::Kind kind);
  void Copy(const Sprite& sprite, Box box, Box part, Color tint);
  const Sprite& ArtFor(const std::string& art, float width);
  void Run(const std::vector<Command>& list, size_t from, size_t to);
  void RunCopy(const Command& command);
  void RunMesh(const Command& command);
  void SwitchTo(SDL_Texture* target);
  SDL_Texture* Target(size_t level);
  size_t RestingPart() const;
  void KeepLayer(size_t count);

  SDL_Renderer* renderer;
  Sprites sprites;
  Transform now;
  float alpha = 1;
  std::vector<Command> commands, shown, layer;
  std::vector<SDL_Vertex> vertices;
  std::vector<int> indices;
  std::vector<SDL_Rect> clips;
  std::vector<SDL_Texture*> targets;
  SDL_Texture* layerPicture = nullptr;
  SDL_Rect clip{};
  size_t depth = 0, resting = 0;
  int rested = 0, width = 0, height = 0;
  long generation = 0;
};
}
