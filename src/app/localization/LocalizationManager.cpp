#include "app/localization/LocalizationManager.hpp"

#include "app/AnalyticsSystem.hpp"
#include "app/AppController.hpp"
#include "app/LocalUserSettings.hpp"
#include "app/SystemInfoManager.hpp"
#include "app/assets/GameAssetData.hpp"
#include "app/localization/Pseudolocalizer.hpp"
#include "engine/world.hpp"

namespace cribbage {
using enum PseudolocLevels;
engine::Ref<LocalizationManager> LocalizationManager::sharedManager;

Event<>& LocalizationManager::OnLocaleChanged() {
  static auto& event = *new Event<>;
  return event;
}

static DeviceLanguage LanguageOfDevice() {
  DeviceLanguage language;
  TryParse(FactsOf(SystemInfoManager::Locale()).language, DeviceLanguage::Unknown, language);
  return language;
}

void LocalizationManager::Created() {
  sharedManager = this;
  engine::TheWorld().Keep(Owner());
  for (auto& problem : FromJson(GameAssetDataHolder::ReadConfiguration("LocalizationManager"), *this))
    LogError("LocalizationManager.json {}", problem);
  if (!AppController::IsDebug()) pseudolocLevel = PSEUDOLOC_OFF;
}

void LocalizationManager::FirstFrame() {
  if (const auto preferred = LocalUserSettings::PreferredLanguage(); preferred != DeviceLanguage::Unknown) {
    ChangeLanguage(preferred);
  } else {
    const auto ofDevice = LanguageOfDevice();
    AnalyticsSystem::Log_System_UserLanguage(Name(ofDevice));
    ChangeLanguage(ofDevice);
  }
  LogInfo("Localization manager starting, system language is {}, Pseudoloc level is {}, string table is {}",
          Name(language), Name(pseudolocLevel), currentLocale ? currentLocale->stringTable : "");
}

void LocalizationManager::ChangeLanguage(DeviceLanguage value) {
  LogInfo("Set language to {} from {}", Name(value), Name(language));
  if (value == language && currentLocale) return;
  if (value != language && language != DeviceLanguage::Unknown)
    AnalyticsSystem::Log_System_UserLanguageChanged(Name(language), Name(value));
  language = value;
  LocalUserSettings::SetPreferredLanguage(value);
  const auto found = std::find_if(locales.begin(), locales.end(), [&](auto& l) { return l.language == value; });
  if (found == locales.end()) LogInfo("No game locale found for language {}", Name(value));
  if (locales.empty()) return;
  currentLocale = found == locales.end() ? &locales.front() : &*found;
  currentLocale->Load();
  OnLocaleChanged().Raise();
}

DeviceLanguage LocalizationManager::Language() {
  return sharedManager ? sharedManager->language : DeviceLanguage::Unknown;
}
void LocalizationManager::SetLanguage(DeviceLanguage value) {
  if (sharedManager) sharedManager->ChangeLanguage(value);
}
PseudolocLevels LocalizationManager::PseudolocLevel() {
  return sharedManager ? sharedManager->pseudolocLevel : PSEUDOLOC_OFF;
}
void LocalizationManager::SetPseudolocLevel(PseudolocLevels level) {
  if (sharedManager && std::exchange(sharedManager->pseudolocLevel, level) != level) OnLocaleChanged().Raise();
}

bool LocalizationManager::isMissingCurrentLanguage() {
  return sharedManager && sharedManager->currentLocale && sharedManager->currentLocale->language != Language();
}
CultureFacts LocalizationManager::GetCultureInfo() {
  const bool known = sharedManager && sharedManager->currentLocale;
  return FactsOf(known ? sharedManager->currentLocale->cultureCode : "en-US");
}
const std::map<std::string, DeviceLanguage>& LocalizationManager::SupportedLanguages() {
  static std::map<std::string, DeviceLanguage> supportedLanguages;
  if (supportedLanguages.empty() && sharedManager)
    for (auto& locale : sharedManager->locales)
      supportedLanguages.emplace(FactsOf(locale.cultureCode).name, locale.language);
  return supportedLanguages;
}

const std::string* LocalizationManager::Find(std::string_view key, const GameLocale::Dictionary& in) const {
  const auto found = in.find(key);
  if (!key.empty() && found != in.end()) return &found->second;
  LogWarning("Missing key '{}' in language '{}'", key, Name(currentLocale->language));
  return nullptr;
}

std::string LocalizationManager::GetLocalizedString(std::string_view anyCase) {
  const std::string key = Upper(anyCase);
  const auto missing = [&](PseudolocLevels decorated) {
    return PseudolocLevel() >= decorated ? Pseudolocalizer::PseudolocalizeString(key) : "[" + key + "]";
  };
  if (!sharedManager || !sharedManager->currentLocale) return missing(PSEUDOLOC_MISSING_LANGUAGES);
  const auto* text = sharedManager->Find(key, sharedManager->currentLocale->StringTable());
  if (!text) return missing(PSEUDOLOC_MISSING_WORDS);
  const bool foreign = PseudolocLevel() >= (isMissingCurrentLanguage() ? PSEUDOLOC_MISSING_LANGUAGES : PSEUDOLOC_ALL);
  return foreign ? Pseudolocalizer::PseudolocalizeString(*text) : *text;
}

std::string LocalizationManager::GetLocalizedString(std::string_view key, const std::vector<FormatValue>& args) {
  try {
    return FormatText(GetLocalizedString(key), args);
  } catch (const std::exception& error) {
    LogError("Exception processing key '{}': {}", key, error.what());
    return "UNEXPECTED";
  }
}

std::string LocalizationManager::GetLocalizedAsset(std::string_view anyCase) {
  if (!sharedManager) return {};
  const auto instead = [&](PseudolocLevels from) {
    return PseudolocLevel() >= from ? sharedManager->pseudolocSprite : std::string();
  };
  if (!sharedManager->currentLocale) return instead(PSEUDOLOC_MISSING_LANGUAGES);
  const auto* asset = sharedManager->Find(Upper(anyCase), sharedManager->currentLocale->AssetTable());
  if (!asset) return instead(PSEUDOLOC_MISSING_WORDS);
  const auto foreign = instead(isMissingCurrentLanguage() ? PSEUDOLOC_MISSING_LANGUAGES : PSEUDOLOC_ALL);
  return foreign.empty() ? *asset : foreign;
}

std::string LocalizationExtensionMethods::ToStringLoc(const FormatValue& value, std::string_view format) {
  const auto culture = LocalizationManager::GetCultureInfo();
  return value.As(format, {culture.group, culture.decimal});
}
}
