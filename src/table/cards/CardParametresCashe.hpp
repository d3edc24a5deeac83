#pragma once
#include "app/assets/GameAssetConfig.hpp"

namespace cribbage {
// The look of cards that this player was given; asked for once in a run.
struct CardParametresCashe {
  static const cribbage::CardStyleParametres& CardStyleParametres();
  static const std::string& GoldCardSprite() { return CardStyleParametres().cardGoldBase; }
  static const std::string& DeckSprite() { return CardStyleParametres().cardDeckBase; }
  static std::string FaceSprite(const std::string& card);  // of "5H" in this style
  static std::string GetBeckSprite(GameMode gameMode);     // the back, or nothing
};
}
