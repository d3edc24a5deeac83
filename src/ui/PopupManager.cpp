#include "ui/PopupManager.hpp"

#include "app/AppController.hpp"
#include "app/NotificationManager.hpp"
#include "app/Singletons.hpp"
#include "app/logs/EventLogs.hpp"
#include "engine/world.hpp"

namespace cribbage {
struct PopupQueue {
  engine::Ref<PopupManager> instance;
  std::deque<Ptr<IUIPopup>> waiting, resting;
  Ptr<IUIPopup> current;
  int priorityLevel = 0;
  bool isActive = false, postsScrollEnd = true;
  int run = 0;  // a routine of an earlier run changes nothing any more
  engine::RoutineHandle routine;
  std::deque<PopupManager::Hint> hints;
  engine::RoutineHandle hinting;
};
static PopupQueue& ThePopups() {
  static auto& queue = *new PopupQueue;
  return queue;
}

Event<bool>& PopupManager::OnPopupActive() {
  static auto& event = *new Event<bool>;
  return event;
}

engine::Task<> PopupManager::Initialize() {
  auto& popups = ThePopups();
  if (!popups.instance) popups.instance = this;
  if (!popups.waiting.empty()) StartQueuePopup();
  return engine::Finished();
}
PopupManager* PopupManager::Instance() { return ThePopups().instance.Get(); }
int PopupManager::CurrentPriorityLevel() const { return ThePopups().priorityLevel; }
IUIPopup* PopupManager::CurrentPopup() const { return ThePopups().current.get(); }
bool PopupManager::IsAnyPopupInQueue() { return !ThePopups().waiting.empty(); }
bool PopupManager::IsActive() { return ThePopups().isActive; }

static std::type_index TypeOf(const Ptr<IUIPopup>& popup) {
  const IUIPopup& entry = *popup;
  return typeid(entry);
}
bool PopupManager::IsAwayFromLobby() {
  const auto state = AppController::State();
  return state == ApplicationState::ConfigSelection || state == ApplicationState::GameInProgress;
}
static bool Rests(const IUIPopup& popup) { return popup.isOfLobby && PopupManager::IsAwayFromLobby(); }
// What was due comes with the next lobby, unless that one has the same to say.
static void LayAside() {
  auto& popups = ThePopups();
  for (auto& popup : popups.waiting)
    if (Rests(*popup)) popups.resting.push_back(popup);
  std::erase_if(popups.waiting, [](auto& popup) { return Rests(*popup); });
}
static void TakeUpAgain() {
  auto& popups = ThePopups();
  const auto isMain = [](auto& popup) { return popup->IsMainPriority(); };
  if (PopupManager::IsAwayFromLobby() || std::any_of(popups.waiting.begin(), popups.waiting.end(), isMain)) return;
  for (auto& popup : std::exchange(popups.resting, {})) {
    const bool isKnown = std::any_of(popups.waiting.begin(), popups.waiting.end(),
                                     [&](auto& other) { return TypeOf(other) == TypeOf(popup); });
    if (!isKnown) popups.waiting.push_back(popup);
  }
}

static void CheckForMainPriority(IUIPopup& popup) {
  auto& popups = ThePopups();
  if (!popup.IsMainPriority() || popup.GetPriority() <= popups.priorityLevel) return;
  popups.priorityLevel = popup.GetPriority();
  popups.waiting.clear();
}
static bool IsEquallyPriorityAdded(const IUIPopup& popup) {
  auto& popups = ThePopups();
  const auto same = [&](const Ptr<IUIPopup>& other) { return other && other->GetPriority() == popup.GetPriority(); };
  return same(popups.current) || std::any_of(popups.waiting.begin(), popups.waiting.end(), same);
}

static bool HasRoom(const IUIPopup& popup) { return !popup.unasked || Unasked::MayOpen(*popup.unasked); }

void PopupManager::SetPopupWaitList(Ptr<IUIPopup> popup) {
  if (!popup || !HasRoom(*popup)) return;
  popup->isOfLobby = true;
  CheckForMainPriority(*popup);
  auto& waiting = ThePopups().waiting;
  if (std::any_of(waiting.begin(), waiting.end(), [](auto& other) { return other->IsMainPriority(); })) return;
  // Only the last one counts: equal priorities further ahead don't keep an entry out.
  if (waiting.empty() || waiting.back()->GetPriority() != popup->GetPriority()) waiting.push_back(std::move(popup));
}

void PopupManager::ShowPopup(Ptr<IUIPopup> popup, bool checkEquallyPriority) {
  if (!popup) return;
  popup->isOfLobby = AppController::State() == ApplicationState::MainMenu;
  CheckForMainPriority(*popup);
  if (!checkEquallyPriority || !IsEquallyPriorityAdded(*popup)) ThePopups().waiting.push_back(std::move(popup));
  if (Instance()) StartQueuePopup();
}

static engine::Routine ShowHints() {
  for (auto& hints = ThePopups().hints; !hints.empty();) {
    co_await engine::Until([] { return !PopupManager::IsActive(); });
    const auto open = std::move(hints.front());
    hints.pop_front();
    engine::Ref<engine::Object> hint;
    if (!PopupManager::IsAwayFromLobby()) Guarded("a hint", [&] { hint = open(); });
    co_await engine::Until([hint] { return !hint || !hint->Active(); });
  }
}
void PopupManager::ShowHint(Hint hint) {
  auto& popups = ThePopups();
  popups.hints.push_back(std::move(hint));
  if (!popups.hinting.Running()) popups.hinting = CoroutineHelper::Instance().StartRoutine(ShowHints());
}

void PopupManager::ShowPopupWithClosePreviosly(Ptr<IUIPopup> popup) {
  if (!popup) return;
  auto& popups = ThePopups();
  CheckForMainPriority(*popup);
  std::reverse(popups.waiting.begin(), popups.waiting.end());
  popups.waiting.push_front(std::move(popup));
  if (const auto showing = std::exchange(popups.current, {})) showing->ClosePopup();
  Restart();
}

void PopupManager::ForceAddPopupWithCloseCurrent(Ptr<IUIPopup> popup) {
  ForceAddPopupsWithCloseCurrent({std::move(popup)}, false);
}
void PopupManager::ForceAddPopupsWithCloseCurrent(Entries added, bool checkEquallyPriority) {
  auto& popups = ThePopups();
  std::erase_if(added, [&](auto& popup) { return !popup || (checkEquallyPriority && IsEquallyPriorityAdded(*popup)); });
  if (added.empty()) return;
  // The store stays open below the new dialogs; anything else comes back after them.
  if (const auto showing = popups.current; showing && !showing->StaysOpen()) {
    showing->ClosePopup();
    added.push_back(showing);
  }
  popups.waiting.insert(popups.waiting.begin(), added.begin(), added.end());
  popups.current = nullptr;
  Restart();
}

void PopupManager::RemovePopupsFromQueueByType(const std::vector<std::type_index>& types) {
  std::erase_if(ThePopups().waiting,
                [&](auto& popup) { return std::find(types.begin(), types.end(), TypeOf(popup)) != types.end(); });
}

void PopupManager::ClearPopupQueue() {
  auto& popups = ThePopups();
  popups.waiting.clear();
  popups.resting.clear();
  popups.current = nullptr;
  ++popups.run;
  // The routine left behind tells nobody any more.
  if (std::exchange(popups.isActive, false)) OnPopupActive().Raise(false);
}

static void ShowFailed(const std::exception& error) { LogError("a popup can't be shown: {}", error.what()); }
static std::optional<WaitForDialogResult> Open(IUIPopup& popup) {
  try {
    if (!HasRoom(popup)) return {};
    const auto result = popup.ShowPopup();
    if (popup.unasked && result && !result->IsComplete()) Unasked::HasOpened(*popup.unasked);
    return result;
  } catch (const std::exception& error) {
    ShowFailed(error);
    return {};
  }
}

static engine::Routine StartShowPopups(int run) {
  auto& popups = ThePopups();
  PopupManager::OnPopupActive().Raise(true);
  const bool announced = !popups.waiting.empty();
  if (announced) PopupManager::PostBeginShowPopupNotification();
  for (LayAside(); !popups.waiting.empty() && popups.run == run; LayAside()) {
    const auto popup = popups.current = popups.waiting.front();
    popups.waiting.pop_front();
    // Dialogs go with their scene, and then no finger can answer them any more.
    const engine::Ref<const engine::Object> scene = engine::TheWorld().SceneRoot();
    if (const auto result = Open(*popup))
      co_await engine::Until([result, scene, popup] { return result->IsComplete() || !scene || Rests(*popup); });
    else
      co_await engine::NextFrame();
    if (popups.run == run) LogUtils::Log("Popup Finished", "red");
  }
  if (popups.run != run) co_return;
  popups.current = nullptr;
  popups.isActive = false;
  if (announced) {
    PopupManager::EnablePostNotificationEndShowPopup();
    PopupManager::PostEndShowPopupNotification();
  }
  PopupManager::OnPopupActive().Raise(false);
  if (!popups.isActive) popups.priorityLevel = 0;
}

engine::RoutineHandle PopupManager::StartQueuePopup() {
  auto& popups = ThePopups();
  TakeUpAgain();
  if (popups.isActive) return popups.routine;
  popups.isActive = true;
  const int run = ++popups.run;
  const auto routine = CoroutineHelper::Instance().StartRoutine(StartShowPopups(run));
  if (popups.run == run) popups.routine = routine;  // its first popup may have started another one
  return popups.routine;
}
void PopupManager::Restart() {
  auto& popups = ThePopups();
  popups.routine.Stop();
  popups.isActive = false;
  if (Instance()) StartQueuePopup();
}

void PopupManager::PostBeginShowPopupNotification() { NotificationManager::PostNotification(BeginShowPopups); }
void PopupManager::PostEndShowPopupNotification() {
  if (ThePopups().postsScrollEnd) NotificationManager::PostNotification(EndShowPopups);
}
void PopupManager::DisablePostNotificationEndShowPopup() { ThePopups().postsScrollEnd = false; }
void PopupManager::EnablePostNotificationEndShowPopup() { ThePopups().postsScrollEnd = true; }
}
