#pragma once
#include "app/assets/Asset.hpp"
#include "engine/awaited.hpp"
#include "engine/object.hpp"

namespace cribbage {
// Copies object templates into the scene loaded last, or under a parent.
class IAssetInstantiator {
 public:
  virtual ~IAssetInstantiator() = default;
  virtual engine::Object& Instantiate(const ObjectTemplate& from, engine::Object* parent = nullptr) = 0;
  engine::Object& Instantiate(const ObjectTemplate& from, engine::Vec position, float turn,
                              engine::Object* parent = nullptr) {
    engine::Object& copy = Instantiate(from, parent);
    copy.place.pos = position;
    copy.turn = turn;
    return copy;
  }
  // The copy's T. What has no view yet, or one that waits for T, gets its T without the parts that the view would
  // bring.
  template <class T>
  T* Instantiate(const ObjectTemplate& from, engine::Object* parent = nullptr) {
    engine::Object& copy = Instantiate(from, parent);
    if (T* part = copy.Get<T>()) return part;
    if constexpr (std::is_default_constructible_v<T>)
      if (!HasView(from) || copy.Get<engine::Awaited>()) return &copy.Add<T>();
    return nullptr;
  }
  virtual bool HasView(const ObjectTemplate& from) const = 0;
};

// A template without a view is a placeholder that names itself and can be closed.
class AssetInstantiator : public IAssetInstantiator {
 public:
  using IAssetInstantiator::Instantiate;
  engine::Object& Instantiate(const ObjectTemplate& from, engine::Object* parent) override;
  bool HasView(const ObjectTemplate& from) const override;
};
}
