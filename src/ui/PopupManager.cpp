#include "ui/PopupManager.hpp"

// FIXME: the queue is missing: nothing is ever shown.
namespace cribbage {
Event<bool>& PopupManager::OnPopupActive() {
  static auto& event = *new Event<bool>;
  return event;
}
engine::Task<> PopupManager::Initialize() { return engine::Finished(); }
PopupManager* PopupManager::Instance() { return nullptr; }
void PopupManager::ShowPopup(Ptr<IUIPopup>, bool) {}
void PopupManager::ShowPopupWithClosePreviosly(Ptr<IUIPopup>) {}
void PopupManager::ForceAddPopupWithCloseCurrent(Ptr<IUIPopup>) {}
void PopupManager::ForceAddPopupsWithCloseCurrent(Entries, bool) {}
void PopupManager::RemovePopupsFromQueueByType(const std::vector<std::type_index>&) {}
void PopupManager::ClearPopupQueue() {}
bool PopupManager::IsAnyPopupInQueue() { return false; }
engine::RoutineHandle PopupManager::StartQueuePopup() { return {}; }
void PopupManager::PostBeginShowPopupNotification() {}
void PopupManager::PostEndShowPopupNotification() {}
void PopupManager::DisablePostNotificationEndShowPopup() {}
void PopupManager::EnablePostNotificationEndShowPopup() {}
int PopupManager::CurrentPriorityLevel() const { return 0; }
IUIPopup* PopupManager::CurrentPopup() const { return nullptr; }
void PopupManager::SetCurrentPopup(Ptr<IUIPopup>) {}
void PopupManager::SetPopupWaitList(Ptr<IUIPopup>) {}
}
