#pragma once
#include "app/Service.hpp"
#include "app/assets/Asset.hpp"
#include "base/archive.hpp"
#include "core/rules/LeagueType.hpp"

namespace cribbage {
struct DifficultyAssetDataModel {
  LeagueType League{};
  std::string Name, Icon, View;  // a picture, and a view of its own if any
  void Fields(Archive& a) { a("League", League), a("Name", Name), a("Icon", Icon), a("View", View); }
};
struct ChallengeDifficultyAssetData {
  std::string ChallengeId, ChallengeTitle;
  void Fields(Archive& a) { a("ChallengeId", ChallengeId), a("ChallengeTitle", ChallengeTitle); }
};
// How an experiment shows the leagues.
struct DifficultyABTestAssetsData {
  std::string AssetVariant;
  std::vector<DifficultyAssetDataModel> DifficultyAssetDataList;
  std::vector<ChallengeDifficultyAssetData> ChallengeDifficultyAssetDataList;
  const DifficultyAssetDataModel* Find(LeagueType league) const;
  void Fields(Archive& a);
};

class DifficultyAssets : public Asset {
 public:
  std::vector<DifficultyABTestAssetsData> difficultyABTestAssetDataList;
  void Fields(Archive& a) { a("difficultyABTestAssetDataList", difficultyABTestAssetDataList); }
  const DifficultyABTestAssetsData& GetActiveDifficultyAssets(std::string_view name) const;  // else the default ones
  bool IsAssetExistInTest(std::string_view assetID) const { return Variant(assetID); }
  static const DifficultyAssets& Shared();
  static const DifficultyABTestAssetsData& Active();  // those of the running experiment

 private:
  const DifficultyABTestAssetsData* Variant(std::string_view name) const;  // the last of that name
};

// Chooses the variant after each login to the back end.
class DifficultyAssetABTestController : public IInitializableService {
 public:
  static constexpr auto DefaultAssetName = "Default";
  static DifficultyAssetABTestController* SharedInstance();
  engine::Task<> Initialize() override;
  std::string DifficultyAssetID = DefaultAssetName;

 private:
  void Choose();
};
}
