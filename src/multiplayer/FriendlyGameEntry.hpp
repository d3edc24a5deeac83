#pragma once
#include "engine/routine.hpp"
#include "ui/Overlays.hpp"

namespace cribbage {
// The way from the lobby into a room and on to the table. It ends within ten seconds, with the table or a message.
class FriendlyGameEntry : public engine::Living, public engine::RoutineOwner {
 public:
  enum class Way { Anyone, Host, Guest };
  explicit FriendlyGameEntry(std::function<void()> failed);
  ~FriendlyGameEntry();
  static void PrepareRelay();
  void Enter(Way way, const std::string& roomID = {});
  void GiveUp();  // the player has changed his mind

 private:
  void ShowPreRoll(Way way, const std::string& roomID);
  engine::Routine SetupConnectionAndStartTheGame(Way way, std::string roomID);
  void Fail(const std::string& error);
  void End();
  const std::function<void()> failed;
  Ref<ActivityOverlay> overlay;
  engine::RoutineHandle running;
};
}
