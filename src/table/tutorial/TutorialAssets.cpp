#include "table/tutorial/TutorialAssets.hpp"

#include "app/assets/GameAssetData.hpp"
#include "table/tutorial/TutorialController.hpp"

namespace cribbage {
const TutorialAssets& TutorialAssets::Get() {
  static const TutorialAssets assets = [] {
    TutorialAssets read;
    for (auto& problem : FromJson(GameAssetDataHolder::ReadConfiguration("TutorialAssets"), read))
      LogError("TutorialAssets.json {}", problem);
    return read;
  }();
  return assets;
}
static std::string ViewOf(const std::map<std::string, std::string>& views, const std::string& id) {
  const auto found = views.find(id);
  return found == views.end() ? "" : found->second;
}
std::string TutorialAssets::GetFTUEQuestionPrefab() const {
  return ViewOf(ftueQuestionAssets, TutorialController::FTUEQuestionVariant());
}
std::string TutorialAssets::GetInfoSlidesPrefab() const {
  return ViewOf(howToPlaySlideContents, TutorialController::TutorialType());
}
}
