#include "core/ai/CribPlayerDataDriven.hpp"

#include "core/ai/AIProfileDataContainer.hpp"
#include "core/ai/CountingMistakes.hpp"
#include "core/rules/MugginsGameBoard.hpp"

namespace cribbage {
CribPlayerDataDriven::CribPlayerDataDriven(std::shared_ptr<ILogger> logger, Profile profile, std::string profileName)
    : logger(logger),
      aiProfile(std::move(profile)),
      aiName(std::move(profileName)),
      dataProcessor(std::make_unique<EngineContextValueFetcher>(std::move(logger))),
      random(Rng().Next()) {}

Ptr<Move> CribPlayerDataDriven::GetBestMove(GameBoard& board) {
  switch (board.stage) {
    case GameStage::Initial: return board.GetRandomCutMove();
    case GameStage::CardDeal: return board.GetDealMove();
    case GameStage::Discard: return CribChoice(board);
    case GameStage::CutDeck: return board.GetCutDeckMove();
    case GameStage::PlayCards: return PegChoice(board);
    case GameStage::NoMoves: return board.GetCardPlayEndMove();
    case GameStage::CountCards:
    case GameStage::CountCrib: return board.CountCards(board.currentPlayer, false);
    case GameStage::MugHand:
    case GameStage::MugCrib:
      if (auto* muggins = dynamic_cast<MugginsGameBoard*>(&board)) {
        if (ShouldMug(board)) return muggins->GetMugMove();
        return muggins->GetNoMugMove();
      }
      break;
    case GameStage::CountDone:
    case GameStage::Mug:
    case GameStage::GameOver:
    case GameStage::Ended: break;
  }
  logger->Log(fmt::format("Random AI Error, Unhandled game board stage: {}", Name(board.stage)));
  return {};
}

int CribPlayerDataDriven::LegacyDifficulty() const {
  if (!legacyDifficulty) legacyDifficulty = AIProfileDataContainer::GetLegacyDifficulty(*aiProfile, aiName);
  return *legacyDifficulty;
}
int CribPlayerDataDriven::GetMistake(int points, int current) {
  return CountingMistake(LegacyDifficulty(), points, current);
}

const DataWeight& CribPlayerDataDriven::WeightOf(const char* event) const {
  const auto found = aiProfile->weightByEvent.find(event);
  if (found != aiProfile->weightByEvent.end()) return found->second;
  throw std::runtime_error(fmt::format("An AI Profile doesn't have [{}] event data, doesn't know what to do", event));
}
void CribPlayerDataDriven::Consider(const DataWeight& root, SmallList<int> choices) {
  weightedChoices.emplace_back(dataProcessor.CalculateWeight(root, moveContext), std::move(choices));
}

static void SortByRank(CardList& cards) { std::ranges::stable_sort(cards, {}, &PlayingCard::rank); }

Ptr<Move> CribPlayerDataDriven::CribChoice(const GameBoard& board) {
  const int seat = board.currentPlayer;
  Hand hand(board.GetHand(seat)->begin(), board.GetHand(seat)->end());
  std::ranges::stable_sort(hand, {}, [](auto& card) { return card->rank; });
  moveContext.Clear(), weightedChoices.clear();
  moveContext.Set("DiscardCards", CardList()), moveContext.Set("HandCards", CardList());
  moveContext.Set("OwnCrib", seat == board.cribPlayer ? 1 : 0);
  if (board.topCard) moveContext.Set("TopCard", board.topCard.get());
  CardList &discarded = moveContext.List("DiscardCards"), &kept = moveContext.List("HandCards");

  const DataWeight& root = WeightOf("Discard");
  const int count = static_cast<int>(hand.size());
  for (int i = 0; i < count; ++i)
    for (int j = i + 1; j < count; ++j) {
      discarded.clear(), kept.clear();
      for (int k = 0; k < count; ++k) (k == i || k == j ? discarded : kept).push_back(hand[size_t(k)].get());
      if (aiProfile->utility >= 1 && board.topCard) kept.push_back(board.topCard.get()), SortByRank(kept);
      Consider(root, {i, j});
    }
  const auto chosen = DataDrivenProcessor::Choose(weightedChoices, random, aiProfile->weightThreshold).choices;
  return board.GetDiscardMove(hand[size_t(chosen[0])], hand[size_t(chosen[1])]);
}

Ptr<Move> CribPlayerDataDriven::PegChoice(const GameBoard& board) {
  const int seat = board.currentPlayer;
  Hand playable;
  for (auto& card : *board.GetHand(seat))
    if (board.IsPlayable(*card)) playable.push_back(card);
  if (playable.empty()) return LogNoCards(board), nullptr;
  moveContext.Clear(), weightedChoices.clear();
  moveContext.Set("PegTotal", board.currentTotal), moveContext.Set("Card", playable[0].get());
  moveContext.Set("HandCards", CardList()), moveContext.Set("PegPile", CardList());
  moveContext.Set("XHand", CardList());
  if (board.topCard) moveContext.Set("TopCard", board.topCard.get());
  for (auto& card : *board.discardPile) moveContext.List("PegPile").push_back(card.get());
  // It sees what the opponent holds.
  for (auto& card : *board.GetHand(seat == 0 ? 1 : 0))
    if (board.IsPlayable(*card)) moveContext.List("XHand").push_back(card.get());

  const DataWeight& root = WeightOf("PlayCard");
  CardList& others = moveContext.List("HandCards");
  for (size_t i = 0; i < playable.size(); ++i) {
    moveContext.Set("Card", playable[i].get());
    others.clear();
    for (auto& card : playable)
      if (card != playable[i]) others.push_back(card.get());
    Consider(root, {static_cast<int>(i)});
  }
  const auto chosen = DataDrivenProcessor::Choose(weightedChoices, random, aiProfile->weightThreshold).choices;
  return New<CardMove>(MoveType::CardPlay, seat, playable[size_t(chosen[0])]);
}

void CribPlayerDataDriven::LogNoCards(const GameBoard& board) const {
  std::string possible;
  for (auto& move : board.GetPossibleMoves())
    possible += fmt::format("({}{},{})", move->card->rank, Name(move->card->suit), move->card->played);
  logger->Log(fmt::format("{} had no cards to play? \nPossible: [{}]\nCurrent Total: {}. Hrm, then why be given a "
                          "PlayCards request, crashing now",
                          aiName, possible, board.currentTotal),
              {1, 0, 0, 1});
}

bool CribPlayerDataDriven::ShouldMug(const GameBoard& board) {
  const int missed = board.countMove ? board.countMove->MissedPoints() : 0;
  const auto root = aiProfile->weightByEvent.find("MugPercent");
  if (missed <= 0 || root == aiProfile->weightByEvent.end()) return false;
  moveContext.Clear();
  moveContext.Set("Mistakes", missed);
  return Rng().Range(.01f, 100.f) > dataProcessor.CalculateWeight(root->second, moveContext);
}
}
