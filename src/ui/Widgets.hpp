#pragma once
#include "engine/machine.hpp"
#include "engine/particles.hpp"
#include "engine/scroll.hpp"
#include "engine/template.hpp"
#include "engine/textfield.hpp"
#include "engine/widgets.hpp"

// The engine's parts by their plain names, for all screens.
namespace cribbage {
using engine::Button;
using engine::Canvas;
using engine::Component;
using engine::DropDown;
using engine::Ends;
using engine::Faces;
using engine::Label;
using engine::List;
using engine::Machine;
using engine::Object;
using engine::Optional;
using engine::Panel;
using engine::Particles;
using engine::Picture;
using engine::Ref;
using engine::Scroll;
using engine::Slider;
using engine::Tap;
using engine::TextField;
using engine::Toggle;
using engine::ToggleGroup;
using engine::Trigger;
using engine::Vec;
}
