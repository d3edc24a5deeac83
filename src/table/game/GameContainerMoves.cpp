#include "app/SoundManager.hpp"
#include "core/rules/FirstGameBoard.hpp"
#include "table/game/GameContainer.hpp"
#include "table/hints/DiscardHintScoreManager.hpp"
#include "table/overlays/Indicators.hpp"
#include "table/overlays/TableMessages.hpp"
#include "table/tutorial/TutorialController.hpp"

// How each kind of move is shown. The times give the table its pace.
namespace cribbage {
using engine::Seconds;

void GameContainer::StartMove(const Ptr<Move>& move) {
  const auto start = [this](engine::Routine routine) { StartRoutine(std::move(routine)); };
  switch (move->type) {
    case MoveType::CardPlay:
      TutorialController::HideHint();
      TutorialController::GuidedTutorialStep_OponentPlay6S();
      return start(ApplyCardMove(Cast<CardMove>(move)));
    case MoveType::CutDeck: return start(ApplyCutDeckMove(Cast<CardMove>(move)));
    case MoveType::Cut: return start(ApplyCutMove(Cast<CutMove>(move)));
    case MoveType::Discard: return start(ApplyDiscardMove(Cast<DiscardMove>(move)));
    case MoveType::Deal: return start(ApplyDealMove(Cast<DealMove>(move)));
    case MoveType::Go: return start(ApplyGoMove(Cast<GoMove>(move)));
    case MoveType::EndRound: return start(ApplyEndRoundMove(Cast<EndRoundMove>(move)));
    case MoveType::Count: return start(ApplyCountMove(Cast<CountMove>(move)));
    case MoveType::RoundComplete:
    case MoveType::Forfeit: return start(CompleteNextFrame());
    case MoveType::Mug:
    case MoveType::Accept:
    case MoveType::NoMug: return HandleAdditionalMoveType(move);
    case MoveType::Double: return start(ApplyDoubleMove(Cast<DoubleMove>(move)));
    case MoveType::GoldenHand: return start(ApplyGoldenHandMove(Cast<GoldenHandMove>(move)));
    case MoveType::GoldenHandPlay: return start(ApplyGoldenHandPlayMove(Cast<GoldenHandPlayMove>(move)));
    case MoveType::Undo: return start(ApplyUndoMove(Cast<UndoMove>(move)));
  }
  HandleAdditionalMoveType(move);
}

engine::Routine GameContainer::CompleteNextFrame() {
  co_await engine::NextFrame();
  SignalMoveCompleted();
}

engine::Routine GameContainer::ApplyCutMove(Ptr<CutMove> move) {
  if (auto* card = controllerForCard(*move->card)) {
    card->BringToFront();
    card->AnimateToPosition(PlaceOf(Of(cutCardLocations, move->player)), cutCardDisplayDuration);
    card->AnimateToScale(cutCardDisplayScale * Of(cutCardLocations, move->player).scale, cutCardDisplayDuration);
    card->Flip();
  }
  if (SideOf(move->player) == 0 && cutInstructions) cutInstructions->Destroy();
  co_await Seconds(cutCardDisplayDuration);
  if (board->stage == GameStage::Initial) {
    SignalMoveCompleted();
  } else {
    ShowNotification<InitialCutNotification>(cutNotification, [this] { StartRoutine(CleanupCutMove()); }).Board = board;
  }
}

engine::Routine GameContainer::CleanupCutMove() {
  SoundManager::PlaySound("cleanupCutCards");
  const Vec to = PlaceOf(Of(dealPositions, board->currentPlayer));
  const size_t count = initialCutCards.size();
  for (size_t i = 0; i < count; ++i)
    if (initialCutCards[i])
      engine::Move(initialCutCards[i]->Owner(), to, .25).After(double(count - i) * .025).Eased(engine::Ease::OutExpo);
  co_await Seconds(double(count) * .025 + .25);
  for (auto& card : initialCutCards)
    if (card) card->Destroy();
  initialCutCards.clear();
  DisplayPegBoard();
  SignalMoveCompleted();
}

engine::Routine GameContainer::ApplyDealMove(Ptr<DealMove> move) {
  if (board->stage == GameStage::Discard) PresentCribImage();
  PostRoundCleanup();
  ClearTopCard();  // a game resumed before the deal still shows the last round's
  deckImage->SetActive(false);
  SetCurrentPlayer(move->player);
  const Vec from = PlaceOf(Of(dealPositions, move->player));
  const size_t players = move->DealtCards.size(), first = (size_t(move->player) + 1) % players;
  const int count = move->DealtCards[0]->Count();
  if (const int me = board->MyPlayerId(); me >= 0) Of(handControllers, me).DrawAhead(*move->DealtCards.at(size_t(me)));
  for (int i = 0; i < count; ++i)
    for (size_t k = 0; k < players; ++k) {
      const size_t seat = (k + first) % players;
      auto& hand = Of(handControllers, int(seat));
      auto& card = MakeCard(move->DealtCards[seat]->Item(i), from);
      hand.Add(card);
      card.Owner().scale = Of(handControllers, move->player).cardScale;  // as small as it lies over there
      card.AnimateToScale(hand.cardScale, .4);
      if (SideOf(int(seat)) == 0 && card.Card()->currentState == CardState::FaceDown) card.Flip();
      SoundManager::PlaySound("dealInitial");
      card.AnimateToPosition(hand.Area().Center(), .4);
      co_await Seconds(.05);
      card.AnimateToRotation(hand.Owner().turn, .4);
    }
  co_await Seconds(.5);
  for (auto& hand : handControllers) hand->RearrangeCards(.5);
  DiscardHintScoreManager::SetGoldenHandActive(false);
  DiscardHintScoreManager::HideScoreHint();
  SignalMoveCompleted();
}

engine::Routine GameContainer::ApplyDiscardMove(Ptr<DiscardMove> move) {
  auto& hand = Of(handControllers, move->player);
  bool moved = false;
  CardController* first = nullptr;
  for (auto& card : {move->firstCard, move->secondCard}) {
    auto* view = card ? controllerForCard(*card) : nullptr;
    if (!view) continue;
    if (!first) first = view;
    if (cribController && !cribController->Contains(*view)) {
      hand.Remove(*view);
      view->SetHilightOnHover(false);
      cribController->AddInPlace(*view, .5);
      moved = true;
    }
    if (view->Card()->currentState == CardState::FaceUp) view->TurnOver(.3), moved = true;
  }
  if (moved) co_await Seconds(.5);
  if (first) first->PlayMoveSound();
  hand.RearrangeCards(.5);
  if (SideOf(move->player) == 0) DiscardHintScoreManager::HideScoreHint();
  SignalMoveCompleted();
}

engine::Routine GameContainer::CollapseCrib(int playerId) {
  if (!cribController || !cribController->Owner().Active()) co_return;
  auto moved = std::make_shared<bool>(false);
  cribController->Collapse([this, playerId, moved] {
    cribController->AnimateMoveToPlayer(Of(cribLocations, playerId), [moved] { *moved = true; });
  });
  co_await engine::Until([moved] { return *moved; });
}

void GameContainer::TurnStarter(const Ptr<PlayingCard>& card, double delay) {
  Appear(*deckImage);
  card->currentState = CardState::FaceDown;
  MakeTopCard(card);
  StartRoutine(RunAfter(delay, [this] {
    if (topCard) topCard->Flip();
  }));
}
engine::Routine GameContainer::ApplyCutDeckMove(Ptr<CardMove> move) {
  const bool taught = !TutorialController::IsFinish() && Cast<FirstGameBoard>(board);
  for (auto& hand : board->playerHands) cardPlayController->DrawAhead(*hand);
  if (!taught) TurnStarter(move->card);
  co_await CollapseCrib(board->cribPlayer);
  if (taught) {
    Appear(*deckImage);
    co_await CheckForShowGuidedSlide(3);
    TurnStarter(move->card, .5);
    co_await CheckForShowGuidedSlide(4);
    ShowPlayArea(true);
    for (const int slide : {5, 6}) co_await CheckForShowGuidedSlide(slide);
  }
  co_await DisplayExplanationScoreNotification(move);
}

engine::Routine GameContainer::ApplyCardMove(Ptr<CardMove> move) {
  SetCurrentPlayer(move->player);
  ShowPlayArea(true);
  playScoreIndicator->SetTotal(move->previousTotal);
  if (auto* card = controllerForCard(*move->card)) {
    auto& hand = Of(handControllers, move->player);
    card->CardSelected = {};
    card->SetHilightOnHover(false);
    card->SetSelected(false);
    card->BringToFront();
    hand.Remove(*card);
    cardPlayController->AddInPlace(*card, .5);
    if (card->Card()->currentState == CardState::FaceDown) card->TurnOver(.25);
    card->PlayMoveSound();
    hand.RearrangeCards(.5);
    co_await Seconds(.5);
  } else {
    LogError("For some reason selected card is null: {}", move->card->Identifier());
  }
  co_await DisplayExplanationScoreNotification(move);
}

// Each combination on its own, with its own jump of the pegs.
engine::Routine GameContainer::DisplayExplanationScoreNotification(Ptr<ScoredMove> move) {
  playScoreIndicator->SetTotal(board->currentTotal);
  int score = move->previousScore;
  for (size_t i = 0; move->points > 0 && i < move->explanation.size(); ++i) {
    const auto record = move->explanation[i];
    auto shown = std::make_shared<bool>(false), pegged = std::make_shared<bool>(false);
    auto& notification = ShowNotification<ScoreNotification>("ScoreNotification", [shown] { *shown = true; });
    notification.Owner().place.pos = PlaceOf(Of(scoreNotificationsLocations, move->player));
    notification.SetMove(*record, SideOf(move->player) == 0);
    cardPlayController->ShowScored(record->scoreAction);
    if (topCard) topCard->SetScored(record->scoreAction == ScoreAction::Nob);
    score += record->points;
    if (move->type == MoveType::Double)
      pegBoardController->BeginBonusScoreUpdate(move->player);
    else
      pegBoardController->BeginScoreUpdate(move->player);
    pegBoardController->ApplyScoreUpdate(score, [pegged] { *pegged = true; });
    co_await engine::Until([shown, pegged] { return *shown && *pegged; });
    pegBoardController->EndScoreUpdate();
    TutorialController::FinishCurrentHintStep();
  }
  cardPlayController->ShowScored(ScoreAction::None);
  if (topCard) topCard->SetScored(false);
  SignalMoveCompleted();
}

engine::Routine GameContainer::ApplyGoMove(Ptr<GoMove> move) {
  SetCurrentPlayer(move->player);
  auto& message = ShowNotification<GoNotification>("GoNotification", [this] { SignalMoveCompleted(); });
  co_await engine::NextFrame();
  message.DisplayForPlayer(SideOf(move->player));
}

engine::Routine GameContainer::ApplyEndRoundMove(Ptr<EndRoundMove> move) {
  SetCurrentPlayer(move->player);
  co_await Seconds(.5);
  cardPlayController->SendAway(
      [this](const PlayingCard& card) { return PlaceOf(*dealPositions[cardPlayController->isMine(card) ? 0 : 1]); },
      .4);
  co_await DisplayExplanationScoreNotification(move);
}
}
