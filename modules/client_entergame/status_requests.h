#pragma once

// The figures of the login screen, from the distribution's status service.

namespace qn::client_entergame {

enum class Status {
  CacheInfo,       // players and streams, for the top bar
  EventSchedule,   // for the bottom bar
  BoostedCreature  // and boss, likewise
};

/// The answer goes to its bar. A failure is only logged.
void askForStatus(Status status);
/// Gives the bars the last answers again.
void showKnownStatus();

}  // namespace qn::client_entergame
