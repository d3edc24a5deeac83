#pragma once
#include "app/PlayerData.hpp"
#include "base/archive.hpp"
#include "base/log.hpp"
#include "engine/preferences.hpp"

namespace cribbage {
// Something of the player who is logged in that outlives the program, in the preferences under his id:
//   static PlayerRecord<OwnPerks> perks{"perks:active"};
//   perks.Change([&](auto& mine) { mine.active.push_back(perk); });
// It is read at first use, and another player has his own. Any type that an Archive can write will do.
template <class T>
class PlayerRecord {
 public:
  explicit PlayerRecord(const char* key, T otherwise = {}) : key(key), otherwise(std::move(otherwise)) {}
  const char* const key;

  const T& operator*() const { return Read(); }  // don't keep the reference for longer than a call
  const T* operator->() const { return &Read(); }
  template <class F>
  void Change(F change) {
    const auto place = PlayerData::KeyOf(key);
    T& mine = Read();
    change(mine);
    engine::Preferences::Set(place, ToText(mine, TaggedForm));
  }
  void Set(T value) {
    Change([&](T& mine) { mine = std::move(value); });
  }

  // For what lives in a record and changes by itself, such as a running goal: saved when it says so.
  T& Mine() { return Read(); }
  void Save() {
    Change([](T&) {});
  }

 private:
  T& Read() const {
    if (turn == PlayerData::Turn()) return *value;
    turn = PlayerData::Turn();
    former = std::exchange(value, std::make_shared<T>(otherwise));
    const auto text = engine::Preferences::Text(PlayerData::KeyOf(key));
    if (text.empty()) return *value;
    if (const auto problems = FromText(text, *value, TaggedForm); !problems.empty())
      LogError("{} can't be read: {}", key, problems.front());
    return *value;
  }

  T otherwise;
  mutable std::shared_ptr<T> value, former;  // whoever brought the next player may still hold a reference
  mutable int turn = 0;
};
}
