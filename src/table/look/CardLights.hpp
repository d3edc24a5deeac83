#pragma once
#include "engine/painter.hpp"

// Light around and on a card.
namespace cribbage {
engine::Drawn DrawHalo(engine::Vec size, float scale, unsigned glow, unsigned edge);
// A band of light that passes over the card from phase 0 to 1.
void DrawGlint(engine::Painter& painter, engine::Vec size, float phase);
}
