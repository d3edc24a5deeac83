#include "cloud/variables/ABTestMedalSprites.hpp"

#include <numeric>
#include <random>

#include "app/AppManager.hpp"
#include "app/assets/GameAssetConfig.hpp"
#include "base/log.hpp"
#include "base/sha1.hpp"
#include "cloud/sdk/UserProperties.hpp"
#include "cloud/variables/VariableManager.hpp"

namespace cribbage {
static constexpr auto FALLBACK_SPRITE_NAME = "Medal";

namespace {
struct MedalConfiguration {
  bool IsRandom = false;
  std::vector<std::string> Sprites;
  void Fields(Archive& a) { a("IsRandom", IsRandom), a("Sprites", Sprites); }
};

// Fills a twister's state the way its authors do for a key of several words, as the standard library can't.
struct KeyArray {
  using result_type = uint32_t;
  std::array<uint32_t, 5> key;
  template <class It>
  void generate(It begin, It end) const {
    const size_t n = size_t(end - begin);
    std::vector<uint32_t> mt(n);
    mt[0] = 19650218;
    for (size_t i = 1; i < n; ++i) mt[i] = 1812433253u * (mt[i - 1] ^ mt[i - 1] >> 30) + uint32_t(i);
    size_t i = 1, j = 0;
    const auto next = [&] {
      if (++i >= n) mt[0] = mt[n - 1], i = 1;
    };
    for (size_t k = std::max(n, key.size()); k > 0; --k, next(), j = (j + 1) % key.size())
      mt[i] = (mt[i] ^ (mt[i - 1] ^ mt[i - 1] >> 30) * 1664525u) + key[j] + uint32_t(j);
    for (size_t k = n - 1; k > 0; --k, next())
      mt[i] = (mt[i] ^ (mt[i - 1] ^ mt[i - 1] >> 30) * 1566083941u) - uint32_t(i);
    mt[0] = 0x80000000u;
    std::copy(mt.begin(), mt.end(), begin);
  }
};
}

static const MedalConfiguration& Medals() {
  static const auto configuration = [] {
    MedalConfiguration read;
    const auto text = VariableManager::Text(ABTestPredefinedVariable::LeagueMedalsSpriteSetConfig);
    if (const auto problems = FromText(text, read); !problems.empty()) {
      LogError("Encountered an exception while trying to parse ABTestMedalSprites configuration");
      for (auto& problem : problems) LogError("{}", problem);
      read = {};
    }
    if (read.Sprites.empty()) read.Sprites = {FALLBACK_SPRITE_NAME};
    return read;
  }();
  return configuration;
}

// The same installation sees the same order each time.
static size_t ShuffledPosition(int cycle, size_t index, size_t count) {
  const auto digest = Sha1(fmt::format("{}_{}", cycle, UserProperties::InstallationId()));
  KeyArray seed;
  for (size_t i = 0; i < 5; ++i)
    seed.key[i] = digest[i * 4] | digest[i * 4 + 1] << 8 | digest[i * 4 + 2] << 16 | uint32_t(digest[i * 4 + 3]) << 24;
  std::mt19937 twister(seed);
  std::vector<uint32_t> drawn(count);
  for (auto& number : drawn) number = uint32_t(twister()) >> 1;
  std::vector<size_t> order(count);
  std::iota(order.begin(), order.end(), 0);
  std::stable_sort(order.begin(), order.end(), [&](size_t a, size_t b) { return drawn[a] < drawn[b]; });
  return order[index];
}

std::string ABTestMedalSprites::GetSpriteForMedalIndex(int medalIndex) {
  const auto& [isRandom, sprites] = Medals();
  const int count = int(sprites.size()), index = std::max(medalIndex, 0);
  auto position = size_t(index % count);
  if (isRandom) position = ShuffledPosition(index / count, position, sprites.size());
  const auto& assets = *AppManager::GetAssetByName<GameAssetConfig>(AssetTypeConfig::GeneralGameAsset);
  const auto sprite = assets.GetMedalSprite(sprites[position]);
  return sprite.empty() ? assets.GetMedalSprite(FALLBACK_SPRITE_NAME) : sprite;
}
}
