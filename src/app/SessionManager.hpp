#pragma once
#include "app/Service.hpp"

namespace cribbage {
struct Notification;

// Play sessions: one starts with the process, and with each return from more than 300 s in the background.
class SessionManager : public IInitializableService {
 public:
  engine::Task<> Initialize() override;
  static int64_t SessionCount();
  static bool IsFirstSession() { return SessionCount() < 2; }
  static bool IsNewVersion();  // the first launch after an update
  static bool IsNewMajorVersion();
  static bool IsNewMinorVersion();
  static int GameCount();  // games started in this session
  static void RecordGameStart();

 private:
  void Start();
  void RecordSessionStart();
  void InitializeVersionInfo();
  void ApplicationPaused(const Notification& notification);

  static engine::Ref<SessionManager> sharedManager;
  int gameCount = 0;
  bool isNewVersion = false, isNewMinorVersion = false, isNewMajorVersion = false;
  double pauseTime = 0;
};
}
