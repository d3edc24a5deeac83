#pragma once
#include "app/records/Perk.hpp"
#include "ui/DialogController.hpp"

namespace cribbage {
// The next league, once its medals are there. On the second or third step of a metal the player may keep one of two
// perks. The handler hears the end in any case.
void PromoteLeague(std::function<void()> handler);

class LeagueRankUpController : public Component, public engine::BackTaker {
 public:
  static void Show(std::function<void()> handler);
  void Finish();
  void Back() override {}  // a perk must be chosen

  Ref<DialogController> newAIPanel, perkPanel;
  FIELDS(Component, newAIPanel, perkPanel)

 private:
  void Created() override;
  void Destroyed() override;
  std::function<void()> completionHandler;
  static inline bool isVisible = false;
};

// On a panel of that screen: promotes when the panel is done.
class LeagueRankUpComplete : public DialogController {
 public:
  void PerkSelected(const Perk& perk);
  void AwardAccepted() { Dismiss(); }

  Ref<Label> leagueLabel;
  Ref<Picture> leagueBadge;
  Ref<Button> done;  // where there is nothing to choose
  FIELDS(DialogController, Optional(leagueLabel), Optional(leagueBadge), Optional(done))

 private:
  void FirstFrame() override;
};

// A perk to choose: a card with the perk's own picture.
class PerkPanel : public Component {
 public:
  std::optional<Perk> perk;  // of its own: each login brings new title data
  Ref<Object> place;
  Ref<Button> choose;
  FIELDS(Component, place, choose)
  void PerkSelected();

 private:
  void FirstFrame() override;
};

// Draws a perk for each panel. Panels without one stay away.
class PerkSelectionController : public Component {
 public:
  std::vector<Ref<PerkPanel>> perkPanels;
  FIELDS(Component, perkPanels)

 private:
  void Created() override;
};

// What a perk brings.
class PerkSelectControl : public Component {
 public:
  std::optional<Perk> perk;
  Ref<Picture> art;
  Ref<Label> title, description, coinAmountLabel;
  FIELDS(Component, art, title, description, coinAmountLabel)

 private:
  void FirstFrame() override;
};
}
