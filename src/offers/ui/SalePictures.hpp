#pragma once
#include "offers/OfferDataExtractor.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
std::string SaleSprite(const std::string& id);  // empty for none
void ShowSalePicture(const Ref<Picture>& picture, const std::string& sprite);
// The portrait and the frame that an offer sells; hides both for any other.
void ShowPortrait(const OfferDataExtractor& extractor, const Ref<Picture>& avatar, const Ref<Picture>& frame);
}
