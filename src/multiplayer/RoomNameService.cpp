#include "multiplayer/RoomNameService.hpp"

#include "base/random.hpp"

namespace cribbage {
std::string RoomNameService::GetFullRoomName(MultiplayerRoomType roomType, const std::string& roomID) {
  if (roomType == MultiplayerRoomType::Unknown) throw std::out_of_range("roomType");
  const auto prefix = roomType == MultiplayerRoomType::Public ? PublicRoomPrefix : PrivateRoomPrefix;
  return fmt::format("{}-{}", prefix, roomID);
}
std::string RoomNameService::GetRoomID(const std::string& fullRoomName) {
  const auto hyphen = fullRoomName.find('-');
  if (hyphen == fullRoomName.npos) return "";
  return fullRoomName.substr(hyphen + 1, fullRoomName.find('-', hyphen + 1) - hyphen - 1);
}
MultiplayerRoomType RoomNameService::GetRoomType(const std::string& fullRoomName) {
  const auto prefix = fullRoomName.substr(0, fullRoomName.find('-'));
  if (prefix == PublicRoomPrefix) return MultiplayerRoomType::Public;
  return prefix == PrivateRoomPrefix ? MultiplayerRoomType::Private : MultiplayerRoomType::Unknown;
}
std::string RoomNameService::NewRoomID() { return fmt::format("{}", Rng().Range(1000, 10000)); }
}
