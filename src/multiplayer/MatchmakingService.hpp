#pragma once
#include "base/log.hpp"
#include "services/relay/client.hpp"

namespace cribbage {
ENUMERATION(MatchmakingOutcome, Success, Fail)
using MatchmakingResultDelegate = std::function<void(MatchmakingOutcome outcome, const std::string& failReason)>;

// One attempt to enter a room; it listens to the relay for as long as it lives.
class FriendlyGamesMatchmakingService : services::RelayCallbacks {
 public:
  enum class Mode { CreatePrivateRoom, JoinPrivateRoom, JoinOrCreateRandomRoom };
  static constexpr auto PlayFabTitleIdKey = "TitleId";

  FriendlyGamesMatchmakingService(services::RelayClient& relay, Mode mode, std::string targetRoomName);
  ~FriendlyGamesMatchmakingService() override { relay.RemoveCallbackTarget(*this); }
  void PerformMatchmaking(MatchmakingResultDelegate callback);

 private:
  void CreateRoom();
  void Finish(MatchmakingOutcome outcome, const std::string& failReason = {});
  void Fail(const std::string& reason);
  void OnCreatedRoom() override;
  void OnCreateRoomFailed(services::RelayFailure code, const std::string& message) override;
  void OnJoinedRoom() override;
  void OnJoinRoomFailed(services::RelayFailure code, const std::string& message) override;
  void OnJoinRandomFailed(services::RelayFailure code, const std::string& message) override;

  services::RelayClient& relay;
  const Mode mode;
  std::string targetRoomName;
  MatchmakingResultDelegate activeMatchmakingCallback;
  bool successAnalyticsLogged = false;
  int takenNames = 0;
};
}
