#pragma once
#include "engine/theme.hpp"

namespace engine {
struct Particle {
  Vec at, speed;  // from the object's middle, in its units
  float size = 20, turn = 0, spin = 0, age = 0, life = 1;
  Color color = kWhite;
};

// Many small pictures that fly from the middle of their object. What lives can be read and changed: Live().
class Particles : public Component {
 public:
  Art art;
  float rate = 20;    // new ones a second while it plays
  int burst = 0;      // at once when it starts
  float seconds = 0;  // how long new ones come; 0: until Stop
  float life = 1, speed = 200, diameter = 24, spin = 90;
  float spread = 360;  // degrees, around `angle`
  float angle = -90;   // 0: to the right, 90: down
  float gravity = 0, drag = 0;
  float area = 0;    // they begin this far around the middle
  float vary = .5f;  // how much life, speed and diameter differ from each other, 0 to 1
  Color from = kWhite, to{255, 255, 255, 0};
  bool plays = true;
  FIELDS(Component, art, rate, burst, seconds, life, speed, diameter, spin, spread, angle, gravity, drag, area, vary,
         from, to, plays)

  void Play();
  void Stop();  // no new ones; those that live go on
  void Clear();
  void Emit(int count);
  bool Playing() const { return plays || !live.empty(); }
  std::vector<Particle>& Live() { return live; }
  void Draw(Painter& painter, Vec size) override;

 protected:
  void Enabled() override;
  void LateFrame() override;

 private:
  std::vector<Particle> live;
  float time = 0, owed = 0;
};
}
