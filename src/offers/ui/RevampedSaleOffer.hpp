#pragma once
#include "offers/OfferDataExtractor.hpp"
#include "offers/ui/SpecialOfferBase.hpp"

namespace cribbage {
class OfferTitle : public Component {
 public:
  Ref<Picture> titleImage;
  Ref<Label> titleTextLabel;
  std::string pattern = "{0}";
  FIELDS(Component, Optional(titleImage), titleTextLabel, pattern)
  void SetTitleData(const std::string& text, const std::string& imageId);
};
class OfferBonusTag : public Component {
 public:
  Ref<Label> bonusTextLabel;
  Ref<Picture> bonusTagImage;
  Ref<Object> bonusObject;
  FIELDS(Component, bonusTextLabel, bonusTagImage, bonusObject)
  void SetBonusTextState(const std::string& text, const std::string& imageId);
};
// One price, or beside it what the goods cost without the discount.
class OfferButtonPrice : public Component {
 public:
  Ref<Label> fullpriceTextLabel, priceTextLabel, oldPriceTextLabel;
  Ref<Object> singleButtonText, bundleButtonText;
  FIELDS(Component, Optional(fullpriceTextLabel), priceTextLabel, Optional(oldPriceTextLabel),
         Optional(singleButtonText), Optional(bundleButtonText))
  void SetPriceButtonData(int discount, const std::string& itemId);
  static std::string OldPrice(double price, int discount);  // always in dollars

 private:
  void SetPriceText();
  std::string purchaseItemId;
  int discountValue = 0;  // percent
};
// What is in it: words, a list, or a portrait with its frame.
class ContentBundlePanel : public Component {
 public:
  Ref<Object> descriptionPanel, itemsCommonPanel, customizePanel;
  Ref<Label> descriptionLabel;
  engine::View item{"OfferItem"};
  FIELDS(Component, descriptionPanel, itemsCommonPanel, customizePanel, descriptionLabel, item)
  void SetContentBundleData(const OfferDataExtractor& extractor);
};
class OfferMasterIcon : public Component {
 public:
  static constexpr auto DynamicMasterIconTag = "DynamicMasterIcon", DEFAULT_MASTER_IMAGE_ID = "bundle_npo";
  Ref<Picture> mainMasterImage, dynamicImageAvatar, dynamicImageFrame;
  FIELDS(Component, mainMasterImage, Optional(dynamicImageAvatar), Optional(dynamicImageFrame))
  void SetupMasterImage(const OfferDataExtractor& extractor);
};
class DifficultyPanel : public Component {
 public:
  Ref<Picture> difficultyImage;
  Ref<Label> difficultyText;  // "2" and "3" of a league that has grades
  FIELDS(Component, difficultyImage, difficultyText)
  void SetDifficultyImage(int level);
};

ENUMERATION(SaleAssetType, Dialog, PromoCard, Store)
// Fills itself from the data of its offer, so that a new one needs no code: full screen, in the lobby, in the shop.
class RevampedSaleOffer : public SpecialOfferBase {
 public:
  Ref<OfferTitle> offerTitle;
  Ref<OfferMasterIcon> masterImageContainer;
  Ref<OfferBonusTag> offerBonusTag;
  Ref<OfferButtonPrice> offerButtonPrice;
  Ref<ContentBundlePanel> contentBundlePanel;
  Ref<DifficultyPanel> difficultyPanel;
  Ref<Object> loadingOverlay;
  Ref<Tap> details;  // opens the offer full screen
  SaleAssetType saleAssetType{};
  FIELDS(SpecialOfferBase, offerTitle, masterImageContainer, Optional(offerBonusTag), offerButtonPrice,
         Optional(contentBundlePanel), Optional(difficultyPanel), Optional(loadingOverlay), Optional(details),
         saleAssetType)
  void SetupDialog(const ItemInstance& offer);
  std::function<void()> OnPurchased() override;

 protected:
  void FirstFrame() override;
  void Sample() override;

 private:
  void Fill();
  std::string Title() const;
  std::unique_ptr<OfferDataExtractor> offerDataExtractor;
};
}
