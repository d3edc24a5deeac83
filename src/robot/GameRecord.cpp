#include "robot/GameRecord.hpp"

#include "app/GameNotificationMove.hpp"
#include "core/rules/MugginsGameBoard.hpp"

namespace cribbage {
GameRecord::GameRecord() {
  NotificationManager::AddObserver(this, GameNotificationMove::WillAnimateMove, [this](const Notification& posted) {
    auto& [board, move] = *posted.Data<GameNotificationMove>();
    // What a resumed game does not know of was never stored, and never happened.
    moves.resize(size_t(board->properties.moveCounter) - 1);
    moves.push_back(ToText(move, TaggedForm));
  });
}

static Ptr<PlayingCard> SameCard(const CardCollection& cards, const Ptr<PlayingCard>& wanted) {
  const int index = cards.IndexOfCard(wanted);
  if (index < 0)
    throw std::invalid_argument(fmt::format("{} is not among {}", wanted->Identifier(), cards.StringRepresentation()));
  return cards.Item(index);
}

// The same decision, with points and reasons left to the rules.
static Ptr<Move> SameMove(GameBoard& board, const Ptr<Move>& seen) {
  const auto card = [&](const Ptr<PlayingCard>& wanted) { return SameCard(*board.GetHand(seen->player), wanted); };
  switch (seen->type) {
    case MoveType::Cut: {
      const auto cut = SameCard(*board.gameDeck, Cast<CutMove>(seen)->card);
      return New<CutMove>(board.currentPlayer, board.gameDeck->IndexOfCard(cut), cut);
    }
    case MoveType::Discard: {
      const auto discard = Cast<DiscardMove>(seen);
      return board.GetDiscardMove(card(discard->firstCard), card(discard->secondCard));
    }
    case MoveType::CutDeck: {
      const auto starter = Cast<CardMove>(seen)->card;
      const int index = board.gameDeck->IndexOfCard(starter);
      return index < 0 ? board.GetCutDeckMove(starter) : board.GetCutDeckMove(index);  // a scripted one lies beside it
    }
    case MoveType::CardPlay: return board.GetMoveForCard(card(Cast<CardMove>(seen)->card));
    case MoveType::Go:
    case MoveType::EndRound: return board.GetCardPlayEndMove();
    case MoveType::Count: {
      const auto told = Cast<CountMove>(seen);
      auto count = board.CountCards(board.currentPlayer, false);
      count->Autocount = told->Autocount;
      if (told->Autocount && board.configuration.muggins)
        count->points = told->points;  // what the computer has overlooked
      else
        count->points += told->PointAdjustment;
      return count;
    }
    case MoveType::Mug: {
      // The judged move holds only the gain; the rules want the claim.
      const auto told = Cast<MugMove>(seen);
      auto mug = dynamic_cast<MugginsGameBoard&>(board).GetMugMove();
      mug->points = board.countMove->TotalPoints() + (told->MugOverCount ? told->MugOverCount : told->PointAdjustment);
      if (told->points == 0 && !told->MugOverCount) mug->points = 0;
      return mug;
    }
    case MoveType::Double: return board.GetDoubleMove();
    case MoveType::Undo: return board.canUndo ? board.GetUndoMove() : nullptr;
    case MoveType::GoldenHand: return board.stage == GameStage::Discard && board.IsMyTurn() ? seen : nullptr;
    case MoveType::GoldenHandPlay: return board.HasPlayedCards(seen->player) ? nullptr : seen;
    default: return seen;
  }
}

void GameRecord::PlayAgain(GameBoard& fresh) const {
  for (auto& text : moves) {
    Ptr<Move> seen;
    FromText(text, seen, TaggedForm);
    if (fresh.stage == GameStage::CountDone && seen->type == MoveType::Deal) fresh.ClearCountMove();
    const auto move = SameMove(fresh, seen);
    if (!move || move->type != seen->type || move->player != seen->player)
      throw std::logic_error(fmt::format("at {} the rules don't offer {}", Name(fresh.stage), text));
    fresh.ApplyMove(move);
  }
}
}
