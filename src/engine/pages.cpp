/*
 * Keeps one page active to match the tab that is on. Turn only sets the tab; its changed signal
 * leads to Show, which switches the pages, starts the slide of the new one and then fires turned.
 */
#include "engine/pages.hpp"

#include "engine/template.hpp"
#include "engine/tween.hpp"

namespace engine {
REGISTER(Pages)

void Pages::Created() {
  for (size_t i = 0; i < tabs.size(); ++i) {
    if (tabs[i]->on) open = int(i);
    tabs[i]->changed.Add(*this, [this, i](bool on) {
      if (on) Show(int(i));
    });
  }
  for (size_t i = 0; i < pages.size(); ++i) pages[i]->SetActive(int(i) == open);
  if (size_t(open) < tabs.size()) tabs[size_t(open)]->Set(true);
}

void Pages::Turn(int page) { tabs.at(size_t(page))->Set(true); }

// The new page comes from the side on which its tab stands.
void Pages::Show(int page) {
  constexpr float kFrom = 60, kSeconds = .16f;
  const int before = std::exchange(open, page);
  if (before == page) return;
  for (size_t i = 0; i < pages.size(); ++i)
    if (pages[i]) pages[i]->SetActive(int(i) == page);
  if (size_t(page) < pages.size() && pages[size_t(page)]) {
    Object& shown = *pages[size_t(page)];
    // From page 0 to 2 it starts 60 to the right; back again, 60 to the left.
    const float from = page > before ? kFrom : -kFrom;
    Animate(shown, kSeconds, [&shown, from](float t) {
      shown.shift.x = from * (1 - t);
      shown.alpha = t;
    }).RealTime();
  }
  turned(page);
}
}
