#include "ui/PopupManagerHideObject.hpp"

#include "engine/template.hpp"

namespace cribbage {
REGISTER(PopupManagerHideObject)
}
