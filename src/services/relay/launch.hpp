#pragma once

namespace services {
// Starts the program `relay`, which stands beside this one, for the back end's folder; one that serves it stays.
void LaunchRelay();
}
