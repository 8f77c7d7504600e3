#pragma once

/// What the system sends to end the program: SIGTERM, SIGINT, and SIGHUP when its terminal is closed.
namespace host::signals {

/// From here on they only ask for the end. Whoever sends a second one gets it within seconds, whatever the
/// program is doing.
void Catch();
/// True once after each.
bool Take();

/// The program is ending, and does so by force if that takes longer than it should. Again when it goes on for
/// a good reason.
void WatchTheEnd();
void StopWatching();

}  // namespace host::signals
