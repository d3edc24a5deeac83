#include "base/archive.hpp"
#include "engine/world.hpp"
#include "tools/bench.hpp"

// What the engine costs a frame when a busy screen stands on it.
namespace tools {
using namespace engine;

struct Spinner : Component {
  float angle = 0;
  void Frame() override { angle += static_cast<float>(TheClock().Delta()); }
};
static Routine Waiter() {
  while (true) co_await Seconds(1000);
}

struct Piece {
  int rank = 7, suit = 2;
  bool played = true;
  std::string id = "1848293021";
  float x = 12.5f;
  void Fields(Archive& a) { a("rank", rank), a("suit", suit), a("played", played), a("id", id), a("x", x); }
};
struct Pieces {
  std::vector<Piece> list = std::vector<Piece>(150);
  void Fields(Archive& a) { a("list", list); }
};

void BenchEngine() {
  Object& root = TheWorld().Add("bench");
  for (int i = 0; i < 10000; ++i) root.AddChild("o").Add<Spinner>();
  Print("10,000 components, a frame", Median(200, [] { TheWorld().Step(1 / 60.0); }));
  for (int i = 0; i < 10000; ++i) SharedHost().StartRoutine(Waiter());
  Print("10,000 components and 10,000 waiting routines, a frame", Median(200, [] { TheWorld().Step(1 / 60.0); }));

  Event<int> event;
  int sum = 0;
  std::vector<Subscription> subscriptions;
  for (int i = 0; i < 1000; ++i) subscriptions.push_back(event.Subscribe([&](int by) { sum += by; }));
  Print("an event with 1,000 subscribers", Median(200, [&] { event.Raise(1); }));

  Pieces pieces;
  std::string text;
  Print("750 values written as JSON", Median(200, [&] { text = ToText(pieces); }));
  Print("750 values read from JSON", Median(200, [&] { FromText(text, pieces); }));
}
}
