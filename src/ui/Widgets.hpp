#pragma once
#include "engine/machine.hpp"
#include "engine/template.hpp"
#include "engine/widgets.hpp"

// The engine's parts by their plain names, for all screens.
namespace cribbage {
using engine::Button;
using engine::Canvas;
using engine::Component;
using engine::Ends;
using engine::Label;
using engine::Machine;
using engine::Object;
using engine::Optional;
using engine::Panel;
using engine::Picture;
using engine::Ref;
using engine::Tap;
using engine::Toggle;
using engine::Trigger;
using engine::Vec;
}
