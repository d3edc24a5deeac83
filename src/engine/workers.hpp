#pragma once

namespace engine {
// Until all that was given to workers is done: for players whose time runs faster than that of the machine.
void WaitForWorkers();
}
