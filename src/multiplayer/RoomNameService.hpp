#pragma once
#include <string>

#include "base/enums.hpp"

namespace cribbage {
ENUMERATION(MultiplayerRoomType, Unknown, Private, Public)

// Rooms are named by their kind and id: "Common-4821".
struct RoomNameService {
  static constexpr std::string_view PublicRoomPrefix = "Public", PrivateRoomPrefix = "Common";
  static std::string GetFullRoomName(MultiplayerRoomType roomType, const std::string& roomID);
  static std::string GetRoomID(const std::string& fullRoomName);
  static MultiplayerRoomType GetRoomType(const std::string& fullRoomName);
  static std::string NewRoomID();  // short enough to be told by word of mouth
};
}
