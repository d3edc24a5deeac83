#pragma once
#include "base/archive.hpp"

namespace cribbage {
ENUMERATION(HintBoxPosition, Center, Left, Right)
ENUMERATION(SkipAction, Skip, Action)  // a hint waits for a tap, or for the player to do what it says
ENUMERATION(GuidedEmotion, Neutral, Excited, Surprised, Happy)

struct HintHighlightedObject {
  int sortingOrder = 0;
  std::string highlightedID;
  void Fields(Archive& a) { a("sortingOrder", sortingOrder), a("highlightedID", highlightedID); }
};

// What the landlord says in one step of the first round.
struct GuidedHintData {
  cribbage::HintBoxPosition hintBoxPosition{};
  cribbage::SkipAction skipAction{};
  cribbage::GuidedEmotion guidedEmotion{};
  std::vector<HintHighlightedObject> highlightedObjects;
  std::string hintText;
  void Fields(Archive& a);
};

struct GuidedTutorialData {
  std::vector<GuidedHintData> guidedHintDatas;  // by step
  static const GuidedTutorialData& Get();
  const GuidedHintData& GetHintData(int step) const { return guidedHintDatas.at(size_t(step)); }
  int GetHintsDataLength() const { return int(guidedHintDatas.size()); }
};
}
