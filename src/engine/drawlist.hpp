#pragma once
#include "engine/painter.hpp"
#include "engine/sprites.hpp"

namespace engine {
struct PixelBox {
  int x = 0, y = 0, w = 0, h = 0;
  bool operator==(const PixelBox&) const = default;
};

// One thing to draw. Equal ones leave equal pixels.
struct DrawCommand {
  enum Kind : uint32_t { Copy, Fill, Triangles, Clip, Soften, Begin, End, Waves } kind = Copy;
  Color color = kWhite, low = kWhite;  // low: at the lower edge of a fill
  const Texture* texture = nullptr;
  Vec corners[4];        // clockwise from the upper left one
  Box part{0, 0, 1, 1};  // of the texture
  PixelBox clip;         // empty: everything
  int vertices = 0, vertexCount = 0, indices = 0, indexCount = 0;
  uint64_t content = 0;        // of the triangles
  float reach = 0, phase = 0;  // of waves; reach: also of a clip's soft edge
  bool operator==(const DrawCommand&) const = default;
  PixelBox SoftEdge() const { return {clip.x, clip.y, int(reach), clip.h}; }
  int WaveAt(int y) const { return int(std::lround(reach * std::sin((float(y) / 90 + phase) * 6.2831853f))); }
  bool Upright() const {
    return corners[0].y == corners[1].y && corners[0].x == corners[3].x && corners[1].x > corners[0].x &&
           corners[3].y > corners[0].y;
  }
};

// Writes down what a frame draws.
class DrawList : public Painter {
 public:
  explicit DrawList(Uploader upload) : sprites(std::move(upload)) {}
  void Restart();
  std::vector<DrawCommand> commands;
  std::vector<Vertex> vertices;
  std::vector<int> indices;
  bool dropped = false;  // textures of earlier frames are gone
  bool patient = false;  // what is hardly visible yet, or is shown in another size, may come later
  size_t Bytes() const { return sprites.Bytes(); }

  void At(const Transform& toPixels, float alpha) override;
  void Shape(Box box, const Surface& surface) override;
  void Picture(Box box, const std::string& art, Color tint) override;
  void Part(Box box, const std::string& art, Box part, Color tint) override;
  bool Text(Box box, const std::string& rich, const TextStyle& style, Color color, Align align) override;
  void Mesh(std::span<const Vertex> points, std::span<const int> triangles, const std::string& art,
            float artWidth) override;
  void Computed(const std::string& key, const std::function<Drawn(float scale)>& draw) override;
  void PushClip(Box box, float softness) override;
  void PopClip() override;
  void BeginGroup(float alpha) override;
  void EndGroup() override;
  void Distort(float reach, float phase) override;

 private:
  DrawCommand& Add(DrawCommand::Kind kind, Box box = {});
  void Copy(const Sprite& sprite, Box box, Box part, Color tint);
  const Sprite* ArtFor(const std::string& art, float width);
  float Settled() const;  // the scale of what isn't being moved
  Haste HowSoon() const;
  bool IsInSight(Box box) const;
  Color Faded(Color c) const;

  Sprites sprites;
  Transform now;
  float alpha = 1;
  std::vector<float> groups;  // the alpha of those that are open
  std::vector<DrawCommand> clips;
};
}
