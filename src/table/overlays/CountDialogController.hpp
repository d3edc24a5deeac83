#pragma once
#include "core/rules/GameBoard.hpp"
#include "table/look/CardRow.hpp"
#include "ui/DialogController.hpp"

namespace cribbage {
// The player counts his own hand or crib on a keypad.
class CountDialogController : public DialogController {
 public:
  Ptr<GameBoard> board;  // set before its first frame
  int Count() const { return currentCount; }
  void NumberClicked(int digit);
  void ClearCount();
  void CommitCount();  // refuses what no hand is worth

 protected:
  virtual void BoardUpdated();
  virtual void LoadCards();
  virtual std::string TitleText() const;
  void ShowCards(const CardCollection& cards);
  void Created() override;
  void FirstFrame() override;
  void Sample() override;

  Ref<Label> countLabel, titleText;
  Ref<CardRow> handCards, topCard;
  Ref<Button> clear, commit;
  std::vector<Ref<Button>> keys;  // 1 to 9, then 0
  std::string cribCountText = "How much is your crib worth?", cardCountText = "How much is your hand worth?";
  FIELDS(DialogController, countLabel, titleText, handCards, topCard, clear, commit, keys, cribCountText, cardCountText)

 private:
  void ShowCount() { countLabel->text = hasScore ? std::to_string(currentCount) : ""; }
  int currentCount = 0;
  bool hasScore = false;
};

// In muggins the player checks what the opponent has counted.
class MugCountDialogController : public CountDialogController {
  void BoardUpdated() override;
  void LoadCards() override;
  std::string TitleText() const override;
  void Sample() override;
  Ref<Label> opponentCountLabel;
  FIELDS(CountDialogController, opponentCountLabel)
};
}
