#pragma once
#include "base/enums.hpp"

namespace engine {
// In, Out and InOut are quadratic; Back, Bounce and Elastic go out past the goal and return.
ENUMERATION(Ease, Linear, In, Out, InOut, InCubic, OutCubic, InOutCubic, InSine, OutSine, InOutSine, InExpo, OutExpo,
            InOutExpo, InBack, Back, InOutBack, Bounce, Elastic)
float Eased(Ease ease, float t);  // from 0 to 1
}
