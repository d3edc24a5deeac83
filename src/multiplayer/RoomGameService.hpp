#pragma once
#include "app/records/PlayerPortrait.hpp"
#include "services/relay/client.hpp"

namespace cribbage {
// What one player shows of himself to the other.
struct MultiplayerProfileDataContainer {
  struct PlayerProfile {
    std::string name;
    PlayerPortrait portrait;
    void Fields(Archive& a) { a("_name", name), a("_portrait", portrait); }
  };
  struct PlayerProgress {
    int Level = 1;
    int64_t XpCurrent = 0, XpMax = 0;
    void Fields(Archive& a) { a("Level", Level), a("XpCurrent", XpCurrent), a("XpMax", XpMax); }
  };
  PlayerProfile Profile;
  PlayerProgress Progress;
  std::optional<std::string> FacebookId;
  void Fields(Archive& a) { a("Profile", Profile), a("Progress", Progress), a("FacebookId", FacebookId); }
};

// The two players in a room, before and while they play.
class RoomGameService {
 public:
  static constexpr auto ProfileKey = "Profile", ReadyToStartKey = "ReadyToStart", CountedDownKey = "CountedDown";
  static constexpr auto DeepLinkValue = "friendly_game", DeepLinkRoomIDKey = "pwf_room_id";
  explicit RoomGameService(services::RelayClient& relay) : relay(relay) {}

  bool IsRoomFull() const;
  bool IsRoomClosed() const;  // nobody new can come
  bool IsReadyToStart() const { return DoBothSay(ReadyToStartKey, false); }
  bool HaveBothCountedDown() const { return DoBothSay(CountedDownKey, true); }  // older games don't tell it
  std::optional<MultiplayerProfileDataContainer> OpponentProfile() const;       // of who is there now
  std::optional<MultiplayerProfileDataContainer> LastOpponentProfile() const;   // also while he is away
  void SetCurrentPlayerIsReadyToStart(bool ready = true);
  void SetCurrentPlayerHasCountedDown();
  void RefreshPayerProperties();
  static MultiplayerProfileDataContainer OwnProfile();
  void OnGameStarting();
  // Shares a link that brings a friend into the room; the answer is empty, or what went wrong.
  void SendInvite(const std::string& roomID, std::function<void(const std::string& error)> answer);

 private:
  bool DoBothSay(const char* key, bool unlessTold) const;
  services::RelayClient& relay;
  mutable std::optional<MultiplayerProfileDataContainer> lastOpponent;
  mutable std::string lastRoom;
};
}
