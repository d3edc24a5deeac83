#include "ui/particles/_ParticleSystem.hpp"

#include "app/AppManager.hpp"
#include "base/random.hpp"
#include "ui/particles/_Particle.hpp"

namespace cribbage {
REGISTER(_ParticleSystem)

int _ParticleSystem::FlipFlop() const { return Rng().Range(0, 2) * 2 - 1; }

void _ParticleSystem::StartParticles() {
  _poppop_counter = _PopPop;
  _View = Owner().Size();
  SpawnParticle(_MaxParticles);
}

void _ParticleSystem::SpawnParticle(int _total) {
  if (_ParticleSprite.empty()) return LogError("{}: particles need a picture", Owner().Path());
  const ObjectTemplate particle(_ParticleObject.name);
  for (int i = 0; i < _total; ++i) {
    const Vec origin = GetNewOrigin();
    Object& parent = _AltParticleParent ? *_AltParticleParent : Owner();
    Object& copy = AppManager::AssetInstantiator().Instantiate(particle, {origin.x, -origin.y}, 0, &parent);
    auto& script = engine::Holding<_Particle>(copy);
    script.set = *this;
    script._parent = this;
    copy.Get<Picture>()->art = _ParticleSprite[size_t(Rng().Range(0, int(_ParticleSprite.size())))];
    copy.SetActive(true);
    _PartyList.push_back(script);
  }
}

void _ParticleSystem::DestroyParticles() {
  for (auto& particle : std::exchange(_PartyList, {}))
    if (particle) particle->Owner().Destroy();
}

Vec _ParticleSystem::GetNewOrigin() {
  const Vec reach = _UseFullView ? _View * .5f : _AreaOfFx;
  const Object* parent = Owner().Parent();
  const Vec middle = _UseFullView || !parent ? Vec() : Vec{parent->place.pos.x, -parent->place.pos.y};
  const float x = middle.x + Rng().Range(-reach.x, reach.x);
  return _Origin = {x, middle.y + Rng().Range(-reach.y, reach.y)};
}

void _ParticleSystem::PopPopCounter() {
  if (_poppop_counter > 0) {
    --_poppop_counter;
  } else {
    _poppop_counter = _PopPop;
    GetNewOrigin();
  }
}
}
