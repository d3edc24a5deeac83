#include "trial/deck.hpp"

#include "engine/template.hpp"
#include "engine/tween.hpp"
#include "table/look/CardPicture.hpp"

namespace trial {
REGISTER(LooseCard)
REGISTER(SampleDeck)

bool LooseCard::Pointer(const PointerEvent& event) {
  Object& card = Owner();
  if (event.kind == PointerEvent::Down) card.MoveTo(card.Parent()->Children().size());  // on top of all others
  if (event.kind == PointerEvent::Drag) card.SetPosition(card.Position() + event.by);
  if (event.kind == PointerEvent::Click) Yaw(card, card.yaw < 90 ? 180 : 0, .4);
  return event.kind != PointerEvent::Wheel;
}

void SampleDeck::Deal() {
  for (int i = 0; i < 52; ++i) {
    const char* ranks[] = {"A", "2", "3", "4", "5", "6", "7", "8", "9", "10", "J", "Q", "K"};
    const int suit = i % 4, rank = i / 4;
    Object& card = Owner().AddChild("Card");
    card.place = {.pos = {-700, -380}, .size = {150, 210}};
    card.yaw = 180;
    card.Add<cribbage::CardPicture>().card = ranks[rank] + std::string(1, "CDHS"[suit]);
    card.Add<LooseCard>();
    const float off = float(rank) - 6;
    const Vec to{float(suit % 2 ? 1 : -1) * 430 + off * 46, float(suit / 2 ? 1 : -1) * 190 + off * off * 1.2f};
    const double when = i * .03;
    Move(card, to, .35).After(when).Eased(Ease::OutExpo);
    Turn(card, off * 3, .35).After(when);
    Yaw(card, 0, .3).After(when + .2);
    if (turning && i >= 42) Yaw(card, 180, 1).After(3).Repeat(0, true);
  }
}
}
