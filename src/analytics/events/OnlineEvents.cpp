/*
 * Turns what happens in online play and on the screens into named events, with the arguments put
 * under fixed keys. DeltaDNAEventFactory passes these events on unchanged, so the names and keys
 * here are also the ones DeltaDNA gets.
 */
#include "analytics/events/OnlineEvents.hpp"

namespace cribbage {
void OnlineEvents::Log_uiInteraction(std::string_view type, std::string_view location, std::string_view action,
                                     std::string_view name) {
  Send("uiInteraction", {}, "UIType", type, "UILocation", location, "UIAction", action, "UIName", name);
}
// Two events for one configuration, each with its own name as its only key.
void OnlineEvents::LogPrivateRoomsConfig(bool privateRooms, bool preRoll) {
  Send("privateRoomEnable", {}, "privateRoomEnable", privateRooms);
  Send("roomPreRollEnabled", {}, "roomPreRollEnabled", preRoll);
}
void OnlineEvents::LogPrivateRoomsFriendInvited(std::string_view hostId) {
  Send("friendInvited", {}, "hostId", hostId);
}
void OnlineEvents::LogPrivateRoomsTicketsAcquired(bool free) {
  Send("ticketAcquireFormat", {}, "ticketAcquireFormat", free ? "Free" : "Purchased");
}
void OnlineEvents::LogPrivateRoomsRematched(bool rematched) { Send("rematched", {}, "rematched", rematched); }
void OnlineEvents::LogMatchmakingOutcome(bool success, std::string_view details) {
  Send("matchmakingOutcome", {}, "matchmakingSuccess", success, "matchmakingDetails", details);
}
// A separate event, not an addition to matchmakingOutcome: the result is text here and a bool
// there.
void OnlineEvents::LogExtendedMatchmakingOutcome(std::string_view result, std::string_view details, double seconds) {
  Send("matchmakingOutcomeExtended", {}, "matchmakingResult", result, "matchmakingDetails", details,
       "matchmakingDuration", seconds);
}
}
