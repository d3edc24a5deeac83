#pragma once
#include "base/archive.hpp"

namespace cribbage {
// Which views ask the question and show the slides, by the identifiers that are served.
struct TutorialAssets {
  std::map<std::string, std::string> ftueQuestionAssets, howToPlaySlideContents;
  static const TutorialAssets& Get();
  std::string GetFTUEQuestionPrefab() const;  // empty: none
  std::string GetInfoSlidesPrefab() const;
  void Fields(Archive& a) {
    a("ftueQuestionAssets", ftueQuestionAssets), a("howToPlaySlideContents", howToPlaySlideContents);
  }
};
}
