#include "robot/TableCheck.hpp"

#include "table/look/PegTracks.hpp"
#include "table/overlays/DiscardDialogController.hpp"

namespace cribbage {
namespace {
class TableCheck {
 public:
  explicit TableCheck(const GameContainer& table) : area(table.Owner()), board(*table.Board()) {}
  std::string Scores() {
    const int me = board.MyPlayerId(), other = 1 - me;
    const auto* pegs = area.GetInChildren<PegTracks>();
    Compare("my peg", pegs->mine, board.GetCurrentScoreForPlayer(me));
    Compare("the other peg", pegs->theirs, board.GetCurrentScoreForPlayer(other));
    Compare("my score", TextOf("MyScore/ScoreLabel"), std::to_string(board.GetCurrentScoreForPlayer(me)));
    Compare("the other score", TextOf("TheirScore/ScoreLabel"), std::to_string(board.GetCurrentScoreForPlayer(other)));
    return found;
  }
  std::string Run() {
    const int me = board.MyPlayerId(), other = 1 - me;
    Scores();
    auto mine = CardsOf("HandControllers/Mine");
    if (const auto* dialog = area.GetInChildren<DiscardDialogController>())
      for (int slot : {0, 1})
        if (const auto* card = dialog->InSlot(slot)) mine.push_back(card->Card()->Identifier());
    CompareCards("my hand", mine, InHand(me));
    CompareCards("the other hand", CardsOf("HandControllers/Theirs"), InHand(other));
    CompareCards("the pile", CardsOf("CardPlayController"), Codes(*board.discardPile));
    if (board.topCard) CompareCards("the starter", FaceUp(*board.topCard), {board.topCard->Identifier()});
    if (board.stage == GameStage::PlayCards)
      Compare("the count", TextOf("PlayScoreIndicator/TotalLabel"), std::to_string(board.currentTotal));
    return found;
  }

 private:
  using Names = std::vector<std::string>;
  static Names Codes(const CardCollection& cards, bool playedToo = true) {
    Names codes;
    for (auto& card : cards)
      if (playedToo || !card->played) codes.push_back(card->Identifier());
    return codes;
  }
  Names InHand(int seat) const { return Codes(*board.GetHand(seat), false); }
  Names CardsOf(const char* fan) const {
    Names codes;
    for (auto& card : area.Find(fan)->Get<CardFanController>()->Cards()) codes.push_back(card->Card()->Identifier());
    return codes;
  }
  Names FaceUp(const PlayingCard& wanted) const {
    Names codes;
    for (auto* view : area.Find("Cards")->GetAllInChildren<CardController>())
      if (view->Card() && view->Card()->Equals(wanted) && view->Card()->currentState == CardState::FaceUp)
        codes.push_back(wanted.Identifier());
    return codes;
  }
  std::string TextOf(const char* label) const { return area.Find(label)->Get<engine::Label>()->text; }

  template <class T>
  void Compare(const char* what, const T& shown, const T& real) {
    if (shown != real) found += fmt::format("{} shows {} instead of {}\n", what, shown, real);
  }
  void CompareCards(const char* what, Names shown, Names real) {
    std::sort(shown.begin(), shown.end());
    std::sort(real.begin(), real.end());
    Compare(what, fmt::format("{}", fmt::join(shown, " ")), fmt::format("{}", fmt::join(real, " ")));
  }
  const Object& area;
  const GameBoard& board;
  std::string found;
};
}

static bool Waits(const GameContainer& table) {
  const auto* board = table.Board();
  return board && table.UserInputEnabled() && board->IsMyTurn() &&
         (board->stage == GameStage::Discard || board->stage == GameStage::PlayCards);
}
std::string ScoresOffBoard(const GameContainer& table) {
  const bool shown = table.Board() && table.Owner().Find("PegBoardController")->ActiveSelf();
  return shown ? TableCheck(table).Scores() : "";
}
std::string DifferencesFromBoard(const GameContainer& table) { return Waits(table) ? TableCheck(table).Run() : ""; }

std::string CardsOutOfPlace(const GameContainer& table) {
  std::string found;
  if (!Waits(table)) return found;
  for (const char* name : {"HandControllers/Mine", "HandControllers/Theirs"}) {
    const auto& fan = *table.Owner().Find(name)->Get<CardFanController>();
    for (int i = 0; i < fan.Count(); ++i) {
      const auto& card = *fan.Cards()[size_t(i)];
      const Vec at = card.Owner().place.pos, off = at - fan.PositionForCardAtIndex(i);
      if (std::hypot(off.x, off.y) > 3)
        found += fmt::format("{} of {} lies {:.0f}, {:.0f} away from its place\n", card.Card()->Identifier(), name,
                             off.x, off.y);
    }
  }
  return found;
}
}
