/*
 * Declares static reporters for online play that keep no state and send through the inherited
 * EventPipeline.
 */
#pragma once
#include "analytics/events/EventPipeline.hpp"

namespace cribbage {
// Online play.
struct OnlineEvents : EventPipeline {
  static void Log_uiInteraction(std::string_view type, std::string_view location, std::string_view action,
                                std::string_view name);
  static void LogPrivateRoomsConfig(bool privateRooms, bool preRoll);
  static void LogPrivateRoomsFriendInvited(std::string_view hostId);
  // False is reported as Purchased, so there is no third way to get tickets.
  static void LogPrivateRoomsTicketsAcquired(bool free);
  static void LogPrivateRoomsRematched(bool rematched);
  static void LogMatchmakingOutcome(bool success, std::string_view details);
  static void LogExtendedMatchmakingOutcome(std::string_view result, std::string_view details, double seconds);
};
}
