#pragma once
#include "app/records/PlayFab.hpp"

namespace cribbage {
struct ClientConfig;
struct JoinedABTests;
struct PlayFabFlags {
  static constexpr auto TutorialSkippedFlag = "tutorialSkipped", LumoraWasSubscribed = "lumoraWasSubscribed",
                        GoldenHandOffered = "am:goldenHandOffered",
                        ChallengeCvaPrefix = "cva:", FirstAdShown = "firstAdShown";
};

// Small values of the player that follow him to other devices: settings, flags, and texts by key.
struct PlayFabUserData {
  using Values = std::map<std::string, std::string>;
  using Handler = std::function<void(bool)>;

  // What is set goes out with the next sync.
  static Json GetValue(const std::string& name);  // null for nothing
  static bool HasValue(const std::string& name);
  static int GetIntValue(const std::string& name);
  static bool GetBoolValue(const std::string& name);
  static std::optional<std::string> GetStringValue(const std::string& name);
  template <class T>
  static std::optional<T> GetObjectValue(const std::string& name) {
    const auto text = GetStringValue(name);
    T value{};
    if (!text || !FromText(*text, value).empty()) return std::nullopt;
    return value;
  }
  static void SetIntValue(const std::string& name, int value) { SetValue(name, value); }
  static void SetBoolValue(const std::string& name, bool value) { SetValue(name, value); }
  template <class T>
  static void SetObjectValue(const std::string& name, const T& value) {
    SetValue(name, ToText(value));
  }

  static bool GetFlag(const std::string& name);
  static void SetFlag(const std::string& name, bool value);
  static void UpdateFlags(const std::vector<std::string>& list);
  static void SyncFlags(const UserData& userData);
  static void SyncFlagQueueForced();

  static const ClientConfig& clientConfig();
  static std::map<std::string, cribbage::JoinedABTests> JoinedABTests();  // assigned by the back end
  static std::optional<std::string> GetUserDataByKey(const std::string& key);
  static void UpdateCachedUserDataEntry(const std::string& key, const std::string& value);
  static void SetUserData(const Values& data, Handler handler = {});
  static void GetUserData(std::function<void(const GetUserDataResult&)> handler);
  static void UpdateUserData(const Values& data, PlayFabHandler<EmptyResult> handler);
  static void UpdateUserData(const UserData& userData);
  static void UpdateUserName(const std::string& newName,
                             std::function<void(const UpdateUserTitleDisplayNameResult&)> handler,
                             std::function<void(const PlayFabError&)> errorHandler);

 private:
  static void SetValue(const std::string& name, Json value);
};

struct PlayFabUserSettings {
  static void IncrementSpecialOfferViews(const CatalogItem& item);
  static int GetSpecialOfferViews(const CatalogItem& item);
};
}
