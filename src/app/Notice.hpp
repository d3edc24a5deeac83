#pragma once
#include "app/NotificationManager.hpp"

namespace cribbage {
// A notification that knows what it carries. Its name alone can neither be posted nor heard with another type.
template <class T>
struct Notice {
  explicit constexpr Notice(std::string_view text) : name(text) {}
  NotificationName name;
};

// Until its observer ends: a component, a service, anything Living.
template <class T, class F>
  requires std::is_invocable_v<F&, const T&>
void On(const engine::Living* observer, Notice<T> notice, F handler) {
  NotificationManager::AddObserver(observer, notice.name,
                                   [handler = std::move(handler)](const Notification& notification) mutable {
                                     if (const T* data = notification.Data<T>()) handler(*data);
                                   });
}
template <class T>
void Post(Notice<T> notice, const std::type_identity_t<T>& data) {
  NotificationManager::PostNotification({}, notice.name, data);
}
}
