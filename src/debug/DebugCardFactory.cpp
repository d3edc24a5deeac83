#include "core/ai/DiscardHandAdditionMethod.hpp"
#include "core/rules/CountingUtilities.hpp"
#include "core/rules/Deck.hpp"
#include "debug/TabPanel.hpp"
#include "table/look/CardPicture.hpp"

namespace cribbage {
static Ptr<CardCollection> CardsIn(const std::string& codes) {
  const auto cards = CardCollection::GetFromString(codes);
  for (auto& card : *cards)
    if (!card->IsInDeck()) throw std::invalid_argument(fmt::format("there is no card {}", card->Identifier()));
  return cards;
}
static Object& ShowCard(Object& on, const std::string& code) {
  Object& shown = on.AddChild(code);
  shown.place.size = {102, 143};
  shown.Add<CardPicture>().card = code;
  return shown;
}

// Card faces from their codes, the points of hands, and how two cards are chosen for the crib.
class DebugCardFactory : public TabPanel {
 public:
  void CreateCard();
  void CalculateHandScore();
  void CalculateTopHandScore();
  void DiscardRandomGenerateCard();

  Ref<Object> rectTransform, cards, fullHandRect, cribHandRect, fourHandRect, infoRect;
  Ref<Label> scoreHandCount, fullHandText, bestScoreText, bestCribText, bestHandText;
  Ref<DebugInputField> handInputField, topInputField, cardArrayInput;
  Ref<Toggle> isCribPlayer;
  engine::View infoDataObject;
  using Tab = DebugCardFactory;
  FIELDS(TabPanel, rectTransform, cards, fullHandRect, cribHandRect, fourHandRect, infoRect, scoreHandCount,
         fullHandText, bestScoreText, bestCribText, bestHandText, handInputField, topInputField, cardArrayInput,
         isCribPlayer, infoDataObject, &Tab::CreateCard, &Tab::CalculateHandScore, &Tab::CalculateTopHandScore,
         &Tab::DiscardRandomGenerateCard)

 private:
  void FirstFrame() override;
  void Report(const DiscardInfo& info);
  void Show(Object& on, const std::string& code) { cardPool.push_back(ShowCard(on, code)); }
  std::vector<Ref<Object>> cardPool;
};
REGISTER(DebugCardFactory)

void DebugCardFactory::FirstFrame() {
  for (auto* text :
       {scoreHandCount.Get(), fullHandText.Get(), bestScoreText.Get(), bestCribText.Get(), bestHandText.Get()})
    text->text = "";
}

void DebugCardFactory::CreateCard() {
  for (const auto* rank : {"A", "2", "3", "4", "5", "6", "7", "8", "9", "10", "J", "Q", "K"})
    for (const char suit : {'D', 'S', 'H', 'C'}) ShowCard(*rectTransform, rank + std::string(1, suit));
}

void DebugCardFactory::CalculateHandScore() {
  const int points = CountingUtilities::CountCardsFor4Hand(*CardsIn(handInputField->Text()));
  scoreHandCount->text = fmt::format("Hand CARD Scoring = {}", points);
}
void DebugCardFactory::CalculateTopHandScore() {
  const auto cards = CardsIn(handInputField->Text());
  if (cards->Count() != 4) throw std::invalid_argument("exactly four cards are counted");
  const std::string& top = topInputField->Text();
  const auto starter = top.empty() ? Ptr<PlayingCard>() : CardsIn(top)->Item(0);
  CountMove move;
  scoreHandCount->text =
      fmt::format("Hand+TOP CARD Scoring = {}", CountingUtilities::CountCrib(&move, *cards, starter, false));
}

static Ptr<CardCollection> AnySixCards() {
  const auto deck = Deck::DeckFromType(DeckType::Cribbage);
  deck->Shuffle();
  return deck->LastCards(6);
}
void DebugCardFactory::DiscardRandomGenerateCard() {
  const std::string& typed = cardArrayInput->Text();
  const auto hand = typed.empty() ? AnySixCards() : CardsIn(typed);
  const DiscardHandAdditionMethod evaluator(std::make_unique<DiscardHandTableShell>());
  DiscardInfo info;
  const auto discards = evaluator.ChoiseCardForDiscardCribDebug(*hand, isCribPlayer->on,
                                                                [&info](const DiscardInfo& found) { info = found; });
  for (auto& shown : std::exchange(cardPool, {}))
    if (shown) shown->Destroy();
  cards->SetActive(true);
  for (auto& code : discards) Show(*cribHandRect, code);
  std::string all;
  for (auto& card : *hand) {
    const auto code = card->Identifier();
    all += code + " | ";
    Show(*fullHandRect, code);
    if (std::ranges::count(discards, code) == 0) Show(*fourHandRect, code);
  }
  fullHandText->text = all;
  Report(info);
}
void DebugCardFactory::Report(const DiscardInfo& info) {
  bestScoreText->text = fmt::format("Best Raiting  Score = {}", info.bestScoreCount);
  bestCribText->text = fmt::format("Crib:{}", info.bestCribCount);
  bestHandText->text = fmt::format("Hand:{}", info.bestHandCount);
  for (auto& pair : info.debugDiscardDatas) {
    auto& row = engine::Make<Label>(infoDataObject.name, *infoRect);
    row.text =
        fmt::format("Crib: {} Score:{}Hand:{}\n Score: {}\n Total: {}", pair.pairConcatId, pair.cribScoreCooficient,
                    Json(pair.leftHandCard).dump(), pair.scoreLefthandCard, pair.totalAdditionScore);
    cardPool.push_back(row.Owner());
  }
}
}
