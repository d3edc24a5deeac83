#pragma once
#include "app/Service.hpp"
#include "core/rules/CardCollection.hpp"

namespace engine {
class Object;
}
namespace cribbage {
class CardController;
class CardPicture;

// Makes the views of cards.
class CardFactory : public ReadyService {
 public:
  // Below the table it belongs to; the caller places it.
  static CardController& controllerForCard(const Ptr<PlayingCard>& card, engine::Object& parent);
  // Only a face, for screens that show cards but don't move them.
  static CardPicture& FaceForCard(const PlayingCard& card, engine::Object& parent);
  static std::string FacesOf(const CardCollection& cards);          // for a CardRow
  static void DrawAhead(const CardCollection& cards, float scale);  // for a table that will soon show them so large
  static void SetDefaultCardBack(const std::string& picture);
  static const std::string& DefaultCardBack();
  static void Clear() { SetDefaultCardBack({}); }  // when a table is left
};
}
