#include "base/log.hpp"
#include "engine/easel.hpp"

namespace engine {
struct CardTexture : Texture {
  SDL_Texture* own = nullptr;
  ~CardTexture() override {
    if (own) SDL_DestroyTexture(own);
  }
};
static SDL_Texture* OwnOf(const Texture* texture) {
  return texture ? static_cast<const CardTexture*>(texture)->own : nullptr;
}
static uint8_t Product(uint8_t a, uint8_t b) { return uint8_t((int(a) * b + 127) / 255); }
static SDL_Color Premultiplied(Color c) { return {Product(c.r, c.a), Product(c.g, c.a), Product(c.b, c.a), c.a}; }

class GpuEasel : public Easel {
 public:
  explicit GpuEasel(SDL_Renderer* renderer) : renderer(renderer) {}
  ~GpuEasel() override { DropTargets(); }
  std::string Name() const override {
    SDL_RendererInfo info{};
    SDL_GetRendererInfo(renderer, &info);
    return info.name;
  }
  PixelBox Size() const override {
    PixelBox size;
    SDL_GetRendererOutputSize(renderer, &size.w, &size.h);
    return size;
  }
  std::unique_ptr<Texture> Upload(std::shared_ptr<const Drawn> drawn) override;
  Bitmap Capture() override;

 protected:
  void Start() override {
    Begin();
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
    SDL_RenderClear(renderer);
  }
  void ShowLayer() override {
    Begin();
    SDL_RenderCopy(renderer, layer, nullptr, nullptr);
  }
  void KeepLayer() override;
  void Run(const DrawList& list, size_t from, size_t to) override;
  void Present() override;

 private:
  void Begin();
  void DropTargets();
  SDL_Texture* MakeTarget() const;
  SDL_Texture* Target(size_t level);
  void SwitchTo(SDL_Texture* target);
  void Fade(SDL_Texture* picture, uint8_t alpha);
  void Bend(const DrawCommand& c);
  void Soften(const DrawCommand& c);
  void Copy(const DrawCommand& c);
  void Triangles(const DrawList& list, const DrawCommand& c);
  void Fill(const DrawCommand& c);
  void Draw(SDL_Texture* texture, const SDL_Vertex* points, int count, const int* order, int orders);

  SDL_Renderer* renderer;
  std::vector<SDL_Texture*> targets;
  SDL_Texture *layer = nullptr, *covered = nullptr;  // covered: what a soft edge lets through
  PixelBox size, clip;
  size_t depth = 0;
};

std::unique_ptr<Texture> GpuEasel::Upload(std::shared_ptr<const Drawn> drawn) {
  const Bitmap& bitmap = drawn->bitmap;
  auto texture = std::make_unique<CardTexture>();
  texture->w = bitmap.w, texture->h = bitmap.h;
  texture->own = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, bitmap.w, bitmap.h);
  if (!texture->own) throw std::runtime_error(SDL_GetError());
  SDL_UpdateTexture(texture->own, nullptr, bitmap.pixels.data(), bitmap.w * 4);
  SDL_SetTextureScaleMode(texture->own, SDL_ScaleModeLinear);
  const auto over =
      SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                 SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
  SDL_SetTextureBlendMode(texture->own, over);
  return texture;
}

void GpuEasel::DropTargets() {
  for (auto* target : targets) SDL_DestroyTexture(target);
  for (auto* kept : {&layer, &covered})
    if (*kept) SDL_DestroyTexture(std::exchange(*kept, nullptr));
  targets.clear();
}
SDL_Texture* GpuEasel::MakeTarget() const {
  return SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET, size.w, size.h);
}
SDL_Texture* GpuEasel::Target(size_t level) {
  while (targets.size() <= level) targets.push_back(MakeTarget());
  return targets[level];
}
void GpuEasel::SwitchTo(SDL_Texture* target) {
  SDL_SetRenderTarget(renderer, target);
  const SDL_Rect rect{clip.x, clip.y, clip.w, clip.h};
  SDL_RenderSetClipRect(renderer, clip == PixelBox() ? nullptr : &rect);
}
void GpuEasel::Begin() {
  if (std::exchange(size, Size()) != size) DropTargets();
  depth = 0, clip = {};
  SwitchTo(Target(0));
}
void GpuEasel::KeepLayer() {
  if (!layer) layer = MakeTarget();
  SDL_SetTextureBlendMode(layer, SDL_BLENDMODE_NONE);
  SwitchTo(layer);
  Fade(Target(0), 255);
  SwitchTo(Target(0));
}
void GpuEasel::Present() {
  clip = {};
  SwitchTo(nullptr);
  Fade(Target(0), 255);
  SDL_RenderPresent(renderer);
}
Bitmap GpuEasel::Capture() {
  Bitmap bitmap(size.w, size.h);
  SwitchTo(Target(0));
  SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_ARGB8888, bitmap.pixels.data(), size.w * 4);
  SwitchTo(nullptr);
  return bitmap;
}

void GpuEasel::Fade(SDL_Texture* picture, uint8_t alpha) {
  SDL_SetTextureBlendMode(picture, alpha == 255 ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND);
  SDL_SetTextureAlphaMod(picture, alpha);
  SDL_RenderCopy(renderer, picture, nullptr, nullptr);
}

void GpuEasel::Draw(SDL_Texture* texture, const SDL_Vertex* points, int count, const int* order, int orders) {
  if (SDL_RenderGeometry(renderer, texture, points, count, order, orders)) LogError("drawing: {}", SDL_GetError());
}
void GpuEasel::Copy(const DrawCommand& c) {
  // SDL draws nothing of a batch in which one coordinate leaves 0..1 by a hair.
  const float u0 = std::max(0.f, c.part.x), v0 = std::max(0.f, c.part.y);
  const float u1 = std::min(1.f, c.part.x + c.part.w), v1 = std::min(1.f, c.part.y + c.part.h);
  const SDL_Color ink = Premultiplied(c.color);
  const SDL_FPoint uv[] = {{u0, v0}, {u1, v0}, {u1, v1}, {u0, v1}};
  SDL_Vertex points[4];
  for (int i = 0; i < 4; ++i) points[i] = {{c.corners[i].x, c.corners[i].y}, ink, uv[i]};
  const int order[] = {0, 1, 2, 0, 2, 3};
  Draw(OwnOf(c.texture), points, 4, order, 6);
}
void GpuEasel::Fill(const DrawCommand& c) {
  SDL_Vertex points[4];
  for (int i = 0; i < 4; ++i) {
    const Color ink = i < 2 ? c.color : c.low;
    points[i] = {{c.corners[i].x, c.corners[i].y}, {ink.r, ink.g, ink.b, ink.a}, {0, 0}};
  }
  const int order[] = {0, 1, 2, 0, 2, 3};
  Draw(nullptr, points, 4, order, 6);
}
void GpuEasel::Triangles(const DrawList& list, const DrawCommand& c) {
  std::vector<SDL_Vertex> points;
  for (int i = 0; i < c.vertexCount; ++i) {
    const Vertex& v = list.vertices[size_t(c.vertices + i)];
    const SDL_Color ink = c.texture ? Premultiplied(v.color) : SDL_Color{v.color.r, v.color.g, v.color.b, v.color.a};
    points.push_back({{v.at.x, v.at.y}, ink, {std::clamp(v.art.x, 0.f, 1.f), std::clamp(v.art.y, 0.f, 1.f)}});
  }
  Draw(OwnOf(c.texture), points.data(), c.vertexCount, &list.indices[size_t(c.indices)], c.indexCount);
}

void GpuEasel::Bend(const DrawCommand& c) {
  constexpr int kRows = 4;
  SDL_Texture* bent = Target(depth);
  SDL_Texture* straight = Target(depth + 1);
  SwitchTo(straight);
  Fade(bent, 255);
  SwitchTo(bent);
  SDL_SetTextureBlendMode(straight, SDL_BLENDMODE_NONE);
  SDL_SetTextureAlphaMod(straight, 255);
  for (int y = 0; y < size.h; y += kRows) {
    const SDL_Rect from{0, y, size.w, std::min(kRows, size.h - y)}, to{c.WaveAt(y), y, size.w, from.h};
    SDL_RenderCopy(renderer, straight, &from, &to);
  }
}

void GpuEasel::Soften(const DrawCommand& c) {
  const PixelBox edge = c.SoftEdge();
  const float left = float(edge.x), right = left + float(edge.w), top = float(edge.y), bottom = top + float(edge.h);
  const float w = float(size.w), h = float(size.h);
  const SDL_Color all{255, 255, 255, 255}, nothing{255, 255, 255, 0};
  const SDL_Vertex points[] = {{{left, top}, all, {left / w, top / h}},
                               {{right, top}, nothing, {right / w, top / h}},
                               {{right, bottom}, nothing, {right / w, bottom / h}},
                               {{left, bottom}, all, {left / w, bottom / h}}};
  const int order[] = {0, 1, 2, 0, 2, 3};
  SDL_SetTextureBlendMode(covered, SDL_BLENDMODE_BLEND);
  Draw(covered, points, 4, order, 6);
}

void GpuEasel::Run(const DrawList& list, size_t from, size_t to) {
  SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_BLEND);
  for (size_t i = from; i < to; ++i) {
    const DrawCommand& c = list.commands[i];
    switch (c.kind) {
      case DrawCommand::Copy: Copy(c); break;
      case DrawCommand::Fill: Fill(c); break;
      case DrawCommand::Triangles: Triangles(list, c); break;
      case DrawCommand::Waves: Bend(c); break;
      case DrawCommand::Clip:
        if (c.reach > 0) {
          if (!covered) covered = MakeTarget();
          clip = c.SoftEdge();
          SwitchTo(covered);
          Fade(Target(depth), 255);
        }
        clip = c.clip;
        SwitchTo(Target(depth));
        break;
      case DrawCommand::Soften: Soften(c); break;
      // A group is drawn over a copy of what lies below it; that picture is then faded in over the first.
      case DrawCommand::Begin: {
        SDL_Texture* below = Target(depth++);
        SwitchTo(Target(depth));
        Fade(below, 255);
        break;
      }
      case DrawCommand::End: {
        SDL_Texture* group = Target(depth--);
        SwitchTo(Target(depth));
        Fade(group, c.color.a);
        break;
      }
    }
  }
}

std::unique_ptr<Easel> MakeGpuEasel(SDL_Renderer* renderer) { return std::make_unique<GpuEasel>(renderer); }
}
