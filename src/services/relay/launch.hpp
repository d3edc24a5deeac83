#pragma once

namespace services {
// Starts the program `relay`, which stands beside this one, for the back end's folder; one that serves it stays. From
// then on it is started again whenever a game finds none.
void LaunchRelay();
}
