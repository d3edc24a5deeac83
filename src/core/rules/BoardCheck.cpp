#include "core/rules/BoardCheck.hpp"

#include <cmath>

#include "core/rules/MugginsGameBoard.hpp"

namespace cribbage {
namespace {
class BoardCheck {
 public:
  explicit BoardCheck(const GameBoard& board) : board(board), seats(board.configuration.playerCount) {}

  std::string Fault() {
    Configuration();
    if (!fault.empty()) return fault;
    Seats();
    Numbers();
    Cards();
    Moves();
    return fault;
  }

 private:
  static constexpr int64_t farTooMuch = 1'000'000;  // for any number that the game goes on counting with

  void Require(bool sound, const char* what) {
    if (!sound && fault.empty()) fault = what;
  }
  void Seat(int seat, const char* what) { Require(seat >= 0 && seat < seats, what); }
  void Number(int64_t number, const char* what) { Require(std::abs(number) < farTooMuch, what); }
  template <Named E>
  void Member(E value, const char* what) {
    Require(IsMember(value), what);
  }

  void Configuration() {
    auto& configuration = board.configuration;
    Require(seats == 2 && std::ssize(board.playerHands) == 2, "other than two hands");
    Require(std::ssize(configuration.players) >= seats, "players");
    for (auto& player : configuration.players) Member(player.type, "player type"), Seat(player.playerId, "playerId");
    Member(configuration.gameMode, "gameMode"), Member(configuration.type, "type");
    Seat(configuration.playerToken, "playerToken");
  }

  template <class L>
  void List(const L& list, const char* what) {
    Require(std::ssize(list) >= seats, what);
    if constexpr (std::is_same_v<typename L::value_type, int>)
      for (int number : list) Number(number, what);
  }
  void Seats() {
    List(board.previousScores, "previousScores"), List(board.currentScores, "currentScores");
    List(board.playerStates, "playerStates"), List(board.playersRoundComplete, "playersRoundComplete");
    List(board.totalHandScores, "totalHandScores"), List(board.totalCribScores, "totalCribScores");
    List(board.totalPlayScores, "totalPlayScores"), List(board.totalRawPlayScores, "totalRawPlayScores");
    if (auto* muggins = dynamic_cast<const MugginsGameBoard*>(&board)) {
      List(muggins->totalMissedHandPoints, "missed points"), List(muggins->totalMissedCribPoints, "missed points");
      List(muggins->totalMuggedHandPoints, "mugged points"), List(muggins->totalMuggedCribPoints, "mugged points");
      Require(!muggins->IsMugStage() || board.countMove, "nothing to mug");
    }
    if (!board.properties.mugCounts.empty()) List(board.properties.mugCounts, "mugCounts");
    for (auto state : board.playerStates) Member(state, "player state");
    Member(board.stage, "stage");
    Seat(board.currentPlayer, "currentPlayer"), Seat(board.winner, "winner"), Seat(board.properties.dealer, "dealer");
    if (board.cribPlayer != -1 || board.currentRound > 0) Seat(board.cribPlayer, "cribPlayer");
  }

  void Numbers() {
    auto& properties = board.properties;
    Require(board.currentTotal >= 0 && board.currentTotal <= 31, "currentTotal");
    Require(std::isfinite(board.ElapsedTime), "ElapsedTime");
    for (int64_t number : {int64_t{board.bestHandScore}, int64_t{board.currentRound}, int64_t{board.SessionCount},
                           properties.moveCounter, properties.dealCount, int64_t{properties.doublesUsed},
                           int64_t{properties.emojisShown}, properties.lastHandCardIndex})
      Number(number, "a counter");
    for (auto& [action, stat] : properties.playerScoreActions) {
      Member(action, "a scoring action");
      for (int count : {stat.playCount, stat.handCount, stat.cribCount}) Number(count, "playerScoreActions");
    }
  }

  void Card(const Ptr<PlayingCard>& card, const char* what) {
    Require(card && card->rank >= 1 && card->rank <= 13 && IsMember(card->currentState) &&
                card->suit >= PlayingCardSuit::Clubs && card->suit <= PlayingCardSuit::Hearts,
            what);
  }
  void CardIfAny(const Ptr<PlayingCard>& card, const char* what) {
    if (card) Card(card, what);
  }
  void Collection(const Ptr<CardCollection>& cards, int atMost, const char* what) {
    Require(cards && cards->Count() <= atMost, what);
    if (cards)
      for (auto& card : *cards) Card(card, what);
  }
  void Cards() {
    for (auto& hand : board.playerHands) Collection(hand, 6, "a hand");
    Collection(board.cribCards, 8, "cribCards");
    Collection(board.discardPile, 52, "discardPile");
    Collection(board.gameDeck, 104, "gameDeck");
    Collection(board.bestHand, 6, "bestHand");
    for (auto& card :
         {board.topCard, board.bestHandTopCard, board.properties.goldenHandTopCard, board.properties.fixedTopCard})
      CardIfAny(card, "a starter");
  }

  void Moves() {
    for (auto& move : board.initialCutMoves) Any(move.get());
    for (auto& move : board.playMoves) Any(move.get());
    for (auto& move : board.countMoves) Any(move.get());
    if (board.countMove) Any(board.countMove.get());
    if (auto& hint = board.properties.hint) {
      Seat(hint->player, "hint"), Member(hint->type, "hint");
      if (hint->move) Any(hint->move.get());
    }
  }
  void Any(const Move* move) {
    Require(move && move->FitsItsType(), "a move of another class than its type");
    if (!fault.empty()) return;
    Seat(move->player, "a move's player");
    if (auto* scored = dynamic_cast<const ScoredMove*>(move)) Scored(*scored);
    if (auto* cut = dynamic_cast<const CutMove*>(move)) Card(cut->card, "a cut's card");
    if (auto* laid = dynamic_cast<const CardMove*>(move)) Card(laid->card, "a move's card");
    if (auto* count = dynamic_cast<const CountMove*>(move)) {
      Collection(count->Cards, 9, "a count's cards");
      Number(count->PointAdjustment, "PointAdjustment"), Number(count->Penalty, "Penalty");
    }
    if (auto* end = dynamic_cast<const EndRoundMove*>(move)) Collection(end->Cards, 52, "a sequence's cards");
  }
  void Scored(const ScoredMove& move) {
    for (int number : {move.points, move.previousScore, move.previousTotal}) Number(number, "a move's points");
    Member(move.previousState, "previousState"), Member(move.previousStage, "previousStage");
    for (auto& record : move.explanation) {
      Require(record && record->explanation.empty() && IsMember(record->scoreAction), "an explanation");
      if (!fault.empty()) return;
      Seat(record->player, "an explanation's player"), Number(record->points, "an explanation's points");
      CardIfAny(record->Card, "an explanation's card"), Collection(record->Cards, 52, "an explanation's cards");
    }
  }

  const GameBoard& board;
  const int seats;
  std::string fault;
};
}

std::string FaultOf(const GameBoard& board) { return BoardCheck(board).Fault(); }
}
