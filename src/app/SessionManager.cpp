#include "app/SessionManager.hpp"

// FIXME: sessions are not recorded yet.
namespace cribbage {
engine::Task<> SessionManager::Initialize() { return engine::Finished(); }
int64_t SessionManager::SessionCount() { return 1; }
bool SessionManager::IsNewVersion() { return false; }
bool SessionManager::IsNewMajorVersion() { return false; }
bool SessionManager::IsNewMinorVersion() { return false; }
int SessionManager::GameCount() { return 0; }
void SessionManager::RecordGameStart() {}
}
