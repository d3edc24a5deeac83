#pragma once
#include <string>
#include <string_view>

#include "base/enums.hpp"

namespace cribbage {
// Whatever AppManager hands out: object templates, images, and the configuration classes of the features.
struct Asset {
  virtual ~Asset() = default;
};
// A screen, dialog, card or service that can be instantiated: the name of its view.
struct ObjectTemplate : Asset {
  explicit ObjectTemplate(std::string view) : view(std::move(view)) {}
  std::string view;
};
struct SpriteAsset : Asset {
  explicit SpriteAsset(std::string picture) : picture(std::move(picture)) {}
  std::string picture;
};

// A value of any of the identifier enumerations.
struct AssetId {
  AssetId() = default;
  template <Named E>
  AssetId(E id) : number(static_cast<int>(id)), name(Name(id)) {}
  int number = 0;
  std::string_view name;
};
}
