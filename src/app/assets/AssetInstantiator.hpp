#pragma once
#include "app/assets/Asset.hpp"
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
  template <class T>
  T* Instantiate(const ObjectTemplate& from, engine::Object* parent = nullptr) {
    return Instantiate(from, parent).Get<T>();
  }
};
}
