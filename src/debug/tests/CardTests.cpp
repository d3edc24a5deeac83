/*
 * Small scenes that try cards on their own: the time golden hands take, the best count of six
 * cards, a full set of card pictures, and one card made by the table's factory. The work is
 * started from a component's FirstFrame, and its outcome is a log line or a card on the screen.
 * The scenes share no state, so each can be changed alone.
 */
#include "backend/PlayFabDataStore.hpp"
#include "base/object_pool.hpp"
#include "core/ai/DiscardHandAdditionMethod.hpp"
#include "core/rules/CountingUtilities.hpp"
#include "core/rules/Deck.hpp"
#include "debug/tests/TestScene.hpp"
#include "engine/world.hpp"
#include "store/NoAdsManager.hpp"
#include "table/cards/CardController.hpp"
#include "table/cards/CardFactory.hpp"
#include "table/look/CardPicture.hpp"
#include "ui/PresentableCanvas.hpp"

// Cards, and how they are counted and dealt, without a game.
namespace cribbage {
// Deals a hundred golden hands and tells how long it took.
class GoldenHandGeneratorTest : public Component {
 public:
  // A hand passes only above ten points: 10 is turned down, 11 is taken. CreateGoldenHandMove gets
  // this function as its filter, so a stricter limit would change what is being timed.
  static bool ClassicGoldenHandFilter(const CardCollection& cards, const Ptr<PlayingCard>& starter) {
    constexpr int kGood = 10;
    return CountingUtilities::CountHand(nullptr, cards, starter, false) > kGood;
  }

 private:
  void FirstFrame() override { StartRoutine(Measure()); }
  static engine::Routine Measure() {
    constexpr int kHands = 100;
    // Lets four frames pass, so that the work of the scene's first frames stays out of the
    // measured time.
    for (int frame = 0; frame < 4; ++frame) co_await engine::NextFrame();
    const auto start = std::chrono::steady_clock::now();
    // Nothing is awaited in this loop, so all hundred deals happen within one frame and no waiting
    // between frames gets into the result.
    for (int i = 0; i < kHands; ++i)
      CountingUtilities::CreateGoldenHandMove(6, Deck::DeckFromType(DeckType::Cribbage), ClassicGoldenHandFilter);
    const std::chrono::duration<double> took = std::chrono::steady_clock::now() - start;
    base::ObjectPool::DumpPoolStats();
    LogInfo("Total Time: {}s", took.count());
    // Seconds times 1000, shared among 100 hands: a total of 2.5 seconds is logged as 25 ms for a
    // hand.
    LogInfo("Average Time: {}ms", took.count() * 1000 / kHands);
  }
};
REGISTER(GoldenHandGeneratorTest)
TEST_SCENE(goldenhands, "how long a golden hand takes to deal") {
  engine::TheWorld().Add("GoldenHandGeneratorTest").Add<GoldenHandGeneratorTest>();
}

class TestCounting : public Component {
  void FirstFrame() override {
    // By the usual rules 6-7-8-9 is the best four here: the run gives 4, and the fifteens 6+9 and
    // 7+8 give 2 each, 8 in all.
    LogInfo("Best count: {}", CountingUtilities::BestOfFourCount(CardCollection("10H,5C,6S,7D,8H,9C")));
  }
};
REGISTER(TestCounting)
TEST_SCENE(counting, "the best count of six cards") { engine::TheWorld().Add("TestCounting").Add<TestCounting>(); }

// All cards, and some questions that came up once.
class TestScript : public PresentableCanvas {
 public:
  void CreateCard();
  static void GenCatalogItemBundles();
  static void CheckNoAdsRestoreID(const std::string& id) { LogInfo("{}    {}", id, NoAdsManager::CheckNoAdsID(id)); }
  // The object is a temporary and is gone at the end of the statement, so only its construction
  // from the table is tried.
  static void InitDiscardTable() { DiscardHandAdditionMethod(std::make_unique<DiscardHandTableShell>()); }

  engine::View cardContent;
  Ref<Object> cards;
  FIELDS(PresentableCanvas, cardContent, cards)

 private:
  void FirstFrame() override {
    LogInfo("{}", false);
    CreateCard(), GenCatalogItemBundles(), CheckNoAdsRestoreID("kv.removeads.sale.0299"), InitDiscardTable();
  }
};
REGISTER(TestScript)
TEST_SCENE(cards, "all cards") { engine::Open<TestScript>(); }

void TestScript::CreateCard() {
  static constexpr const char* ranks[] = {"A", "2", "3", "4", "5", "6", "7", "8", "9", "10", "J", "Q", "K"};
  // The rank has to be a std::string: adding a char to a const char* would move the pointer
  // instead of joining text. "10" and 'D' give "10D", and 13 ranks in 4 suits make 52 pictures.
  for (const std::string rank : ranks)
    for (const char suit : {'D', 'S', 'H', 'C'}) engine::Make<CardPicture>(cardContent.name, *cards).card = rank + suit;
}
void TestScript::GenCatalogItemBundles() {
  const auto* item = PlayFabDataStore::GetItemFromDefaultCatalog("kv.testid");
  if (!item) return LogError("the catalogue has no kv.testid");
  LogInfo("{}", ToText(*item, NamedForm));
  // An item need not be a bundle. Without one, only the item's own text is logged.
  if (item->Bundle)
    for (auto& id : item->Bundle->BundledItems) LogInfo("<color=red>{}</color>", id);
}

// The ace of clubs, as the table makes it.
class CardCreator : public Component {
  void FirstFrame() override { CardFactory::controllerForCard(PlayingCard::Create("AC"), Owner()); }
};
REGISTER(CardCreator)
TEST_SCENE(ace, "the ace of clubs, as the table makes it") { engine::Open("CardCreatorTest"); }
}
