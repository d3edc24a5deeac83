#include "table/tutorial/GuidedTutorialData.hpp"

#include "app/assets/GameAssetData.hpp"

namespace cribbage {
void GuidedHintData::Fields(Archive& a) {
  a("hintBoxPosition", hintBoxPosition), a("skipAction", skipAction), a("guidedEmotion", guidedEmotion);
  a("highlightedObjects", highlightedObjects), a("hintText", hintText);
}

const GuidedTutorialData& GuidedTutorialData::Get() {
  static const GuidedTutorialData data = [] {
    GuidedTutorialData read;
    for (auto& problem :
         FromJson(GameAssetDataHolder::ReadConfiguration("GuidedHints"), read.guidedHintDatas, NamedForm))
      LogError("GuidedHints.json {}", problem);
    return read;
  }();
  return data;
}
}
