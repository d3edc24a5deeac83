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
  explicit ObjectTemplate(std::string view, bool isService = false) : view(std::move(view)), isService(isService) {}
  std::string view;
  bool isService;  // shows nothing, so it needs no view
};
struct SpriteAsset : Asset {
  explicit SpriteAsset(std::string picture) : picture(std::move(picture)) {}
  std::string picture;
};

// A value of any of the identifier enumerations.
struct AssetId {
  AssetId() = default;
  AssetId(int number, std::string_view name) : number(number), name(name) {}
  template <Named E>
  AssetId(E id) : number(static_cast<int>(id)), name(Name(id)) {}
  int number = 0;
  std::string_view name;
};
}
