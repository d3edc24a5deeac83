#pragma once
#include "engine/dialog.hpp"
#include "engine/widgets.hpp"

namespace services {
// The little theatre in front of the game, for one act. Its answer: "watched", or "closed" by the player.
class LocalAdSheet : public engine::Dialog<std::string>, public engine::BackTaker {
 public:
  static constexpr auto kWatched = "watched", kClosed = "closed";
  static LocalAdSheet& Open(bool pays);
  const std::string& ActName() const { return act; }
  void Back() override {}  // the game below doesn't hear it

  engine::Ref<engine::Label> line;
  engine::Ref<engine::Object> stage, buttons;
  bool pays = false;  // once it was seen to its end
  FIELDS(Dialog, line, stage, buttons, pays)

  void Sample() override;

 protected:
  void FirstFrame() override;

 private:
  void Fill(const Json& next);
  engine::Routine EndItself();
  std::string act;
};

// The place for a banner at the table: two cards that say one thing.
class LocalAdBanner : public engine::Component {
 public:
  engine::Ref<engine::Object> left, right;
  engine::Ref<engine::Label> word;
  FIELDS(Component, left, right, word)

 private:
  void Enabled() override;
};
}
