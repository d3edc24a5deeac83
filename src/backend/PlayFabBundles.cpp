#include "backend/PlayFabBundles.hpp"

#include "app/BundleVersionUtils.hpp"
#include "app/Singletons.hpp"
#include "app/SystemInfoManager.hpp"
#include "backend/PlayFabShared.hpp"
#include "engine/files.hpp"
#include "engine/http.hpp"
#include "engine/template.hpp"
#include "engine/theme.hpp"

namespace cribbage {
using services::RuntimePlatform;
namespace {
struct BundleCaches {
  std::map<std::string, std::string> urls;  // by the content's key
  std::map<std::string, Ptr<AssetBundle>> bundles;
  bool isLoading = false;
};
BundleCaches& Caches() {
  static auto& caches = *new BundleCaches;
  return caches;
}
struct LoadingTurn {
  LoadingTurn() { Caches().isLoading = true; }
  LoadingTurn(const LoadingTurn&) = delete;
  ~LoadingTurn() { Caches().isLoading = false; }
};
}

// A bundle is a text: {"drawings": {NAME: SVG}, "views": {NAME: TEMPLATE}}. What the game ships can't be replaced.
static Ptr<AssetBundle> Unpacked(const std::string& key, const std::string& text) {
  using Texts = std::map<std::string, std::string>;
  struct Content {
    Texts drawings, views;
    void Fields(Archive& a) { a("drawings", drawings), a("views", views); }
  } content;
  if (const auto wrong = FromText(text, content); !wrong.empty()) throw std::runtime_error(wrong[0]);
  const auto check = [](const std::string& name, bool taken) {
    const auto isPlain = [](unsigned char c) { return std::isalnum(c) || c == '_' || c == '-'; };
    if (taken || name.empty() || !std::ranges::all_of(name, isPlain))
      throw std::runtime_error(fmt::format("'{}' is no name for something new", name));
  };
  for (auto& [name, drawing] : content.drawings) check(name, !engine::ArtFile(name).empty());
  for (auto& [name, view] : content.views) check(name, engine::HasView(name));
  const auto folder = engine::DataFolder() / "bundles" / key;
  std::filesystem::create_directories(folder);
  for (auto& [name, drawing] : content.drawings) {
    engine::WriteFile(folder / (name + ".svg"), drawing);
    engine::AddArt(name, folder / (name + ".svg"));
  }
  const auto bundle = New<AssetBundle>();
  for (auto& [name, view] : content.views) {
    engine::AddView(name, view);
    bundle->views.push_back(name);
  }
  return bundle;
}

static std::string KeyOn(const std::string& key, const char* desktop) {
  const struct {
    RuntimePlatform platform;
    const char* suffix;
  } suffixes[] = {{RuntimePlatform::Editor, desktop},
                  {RuntimePlatform::IPhonePlayer, "_iOS"},
                  {RuntimePlatform::Android, "_Android"},
                  {RuntimePlatform::WebGLPlayer, "_WebGL"}};
  for (auto& [platform, suffix] : suffixes)
    if (SystemInfoManager::IsRuntimePlatform({platform})) return key + suffix;
  throw std::runtime_error("Unsupported platform");
}
std::string PlayFabBundles::GetPlatformKey(const std::string& key) { return KeyOn(key, "_StandaloneOSX"); }
std::string PlayFabBundles::GetLegacyPlatformKey(const std::string& key) { return KeyOn(key, "_StandaloneOSXIntel64"); }

void PlayFabBundles::GetContentDownloadUrl(const std::string& key,
                                           PlayFabHandler<GetContentDownloadUrlResult> handler) {
  PlayFabClient::Call("GetContentDownloadUrl", Json{{"Key", key}}, std::move(handler));
}

static engine::Routine AskForAddress(std::string key) {
  auto done = std::make_shared<bool>(false);
  PlayFabManager::GetContentDownloadUrl(
      key, [done, key](const GetContentDownloadUrlResult* result, const PlayFabError* error) {
        if (error)
          LogError("{}", error->ErrorMessage);
        else
          Caches().urls[key] = result->URL;
        *done = true;
      });
  co_await engine::Until([done] { return *done; });
}
static engine::Routine LoadBundle(AssetBundleInfo info, std::string key) {
  while (Caches().isLoading) co_await engine::NextFrame();
  const LoadingTurn turn;
  auto& caches = Caches();
  if (caches.bundles.contains(key)) co_return;
  if (!caches.urls.contains(key)) co_await AskForAddress(key);
  if (!caches.urls.contains(key)) co_return;
  const auto url = caches.urls[key];
  PlayFabLog("URL: " + url);
  const auto response = co_await engine::SendHttp({.url = url});
  if (response.Ok()) {
    LogInfo("Successfully loaded asset bundle from {}", url);
    caches.bundles[key] = Unpacked(key, response.body);
  } else
    LogError("Error loading asset bundle '{}': {} --> {}", info.key, url,
             response.error.empty() ? std::to_string(response.status) : response.error);
}
static engine::Routine GetBundle(AssetBundleInfo info, PlayFabBundles::BundleHandler handler) {
  PlayFabLog("GetAssetBundleCoroutine");
  Ptr<AssetBundle> bundle;
  try {
    const auto key = BundleVersionUtils::DoesVersionMeetMinimum(info.minVersion, "1.7.0")
                         ? PlayFabBundles::GetPlatformKey(info.key)
                         : PlayFabBundles::GetLegacyPlatformKey(info.key);
    co_await LoadBundle(info, key);
    if (const auto found = Caches().bundles.find(key); found != Caches().bundles.end()) bundle = found->second;
  } catch (const std::exception& error) {
    LogError("Error loading asset bundle '{}': {}", info.key, error.what());
  }
  if (handler) handler(bundle);
}
void PlayFabBundles::GetAssetBundle(const std::optional<AssetBundleInfo>& info, BundleHandler handler) {
  if (info && SystemInfoManager::CheckMinimumBundleVersion(info->minVersion.empty() ? std::nullopt
                                                                                    : std::optional(info->minVersion)))
    return void(CoroutineHelper::Instance().StartRoutine(GetBundle(*info, std::move(handler))));
  if (info)
    LogWarning("Skipping asset bundle '{}'. App does not meet minimum bundle requirement: {}", info->key,
               info->minVersion);
  else
    PlayFabLog("No asset bundle to load");
  if (handler) handler({});
}
WaitForAssetBundle PlayFabBundles::GetAssetBundle(const std::optional<AssetBundleInfo>& info) {
  WaitForAssetBundle wait;
  GetAssetBundle(info, [wait](const Ptr<AssetBundle>& bundle) { wait.Complete(bundle); });
  return wait;
}
}
