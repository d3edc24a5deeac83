/*
 * Moves and draws many small pictures that fly out from the middle of an object. Play and
 * LateFrame make them through Emit; LateFrame ages, moves and recolours those that live, drops the
 * old ones and then adds new ones, which therefore first move in the next frame. Draw turns them
 * all into one mesh.
 */
#include "engine/particles.hpp"

#include "base/random.hpp"
#include "engine/painter.hpp"
#include "engine/template.hpp"
#include "engine/time.hpp"

namespace engine {
REGISTER(Particles)

void Particles::Enabled() {
  if (plays) Play();
}
void Particles::Play() {
  plays = true;
  time = owed = 0;
  Emit(burst);
}
void Particles::Stop() { plays = false; }
void Particles::Clear() { live.clear(); }

// Numbers of their own: sparks must not change which cards a seed deals.
static float AnyBetween(float low, float high) {
  static Random random;
  return random.Range(low, high);
}

void Particles::Emit(int count) {
  for (int i = 0; i < count; ++i) {
    const auto varied = [&](float value) { return value * AnyBetween(1 - vary, 1 + vary); };
    const float way = angle + AnyBetween(-spread / 2, spread / 2);
    live.push_back({.at = Turned({AnyBetween(0, area), 0}, AnyBetween(0, 360)),
                    .speed = Turned({varied(speed), 0}, way),
                    .size = varied(diameter),
                    .turn = AnyBetween(0, 360),
                    .spin = AnyBetween(-spin, spin),
                    .life = varied(life),
                    .color = from});
  }
}

void Particles::LateFrame() {
  const float dt = float(TheClock().Delta());
  for (auto& p : live) {
    p.age += dt;
    // The exponential makes drag the same over a second whatever the frame rate.
    p.speed = p.speed * std::exp(-drag * dt) + Vec{0, gravity * dt};
    p.at = p.at + p.speed * dt;
    p.turn += p.spin * dt;
    p.color = Mixed(from, to, p.age / std::max(.001f, p.life));
  }
  std::erase_if(live, [](auto& p) { return p.age >= p.life; });
  if (!plays) return;
  time += dt;
  // Fractions carry over: at 20 a second and frames of .016 s each adds .32, so the fourth makes
  // one (1.28) and keeps .28.
  owed += rate * dt;
  Emit(int(owed));
  owed -= std::floor(owed);
  if (seconds > 0 && time >= seconds) Stop();
}

void Particles::Draw(Painter& painter, Vec box) {
  if (live.empty()) return;
  std::vector<Vertex> vertices;
  std::vector<int> triangles;
  for (auto& p : live) {
    const int first = int(vertices.size());
    const Vec corners[] = {{-.5f, -.5f}, {.5f, -.5f}, {.5f, .5f}, {-.5f, .5f}};
    // Positions count from the middle of the object, which is box * .5f here.
    for (const Vec c : corners)
      vertices.push_back({box * .5f + p.at + Turned(c * p.size, p.turn), p.color, {c.x + .5f, c.y + .5f}});
    for (int i : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + i);
  }
  painter.Mesh(vertices, triangles, art.name, diameter);
}
}
