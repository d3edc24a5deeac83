#pragma once
#include "base/archive.hpp"
#include "base/log.hpp"
#include "base/random.hpp"
#include "base/type_name.hpp"
#include "engine/task.hpp"

namespace cribbage {
struct EventExtensions {
  // Calls the handler when there is one; its error is logged and stays here.
  template <class... P, class... A>
  static void SafeInvoke(const std::function<void(P...)>& handler, A&&... arguments) {
    if (handler) Guarded("event handler", [&] { handler(std::forward<A>(arguments)...); });
  }
};

struct TaskExtensions {
  // Nobody waits for the task; failures reach the log unless they are exactly of an accepted class.
  template <class... Accepted>
  static void Forget(engine::Task<> task) {
    if constexpr (sizeof...(Accepted) > 0) Watch<Accepted...>(std::move(task)).Forget();
  }

 private:
  template <class... Accepted>
  static engine::Task<> Watch(engine::Task<> task) {
    try {
      co_await task;
    } catch (const std::exception& error) {
      if (!((typeid(error) == typeid(Accepted)) || ...)) throw;
    }
  }
};

// As a namespace of its own, since JSON is written in other forms elsewhere.
namespace Extensions {
inline constexpr JsonForm NamesForm{.names = true};
template <class T>
std::string ToJson(const T& value) {
  return ToText(value, NamesForm);
}
template <class T>
std::string ToFormatJson(const T& value) {
  return ToText(value, IndentedForm);
}
template <class T>
T FromJson(std::string_view text) {
  T value{};
  if (const auto problems = FromText(text, value); !problems.empty()) throw std::runtime_error(problems.front());
  return value;
}
template <class T>
void Log(const T& value, std::string_view message) {
  LogInfo("[{}] {}", TypeName(typeid(value)), message);
}

engine::Routine RunThrowingIterator(engine::Routine routine, std::function<void(const std::exception&)> errorHandler);
template <class Owner>
engine::RoutineHandle StartSafeCoroutine(Owner& owner, engine::Routine routine,
                                         std::function<void(const std::exception&)> errorHandler) {
  return owner.StartRoutine(RunThrowingIterator(std::move(routine), std::move(errorHandler)));
}
}

struct Helpers {
  template <class List>
  static const auto& GetRandomValueInArray(const List& list) {
    return list.at(size_t(Rng().Range(0, int(list.size()))));
  }
};
struct ListExtensions {
  template <class List>
  static typename List::value_type LastItem(const List& list) {
    return list.empty() ? typename List::value_type{} : list.back();
  }
};
struct EnumTool {
  template <Named E>
  static std::vector<E> ConvertStringArray(std::span<const std::string> names) {
    std::vector<E> values;
    for (auto& name : names) values.push_back(Parse<E>(name));
    return values;
  }
  template <Named E>
  static std::vector<E> GetEnumArray() {
    std::vector<E> values;
    for (auto& member : NamesOf(E{}).Members()) values.push_back(E(member.second));
    std::sort(values.begin(), values.end());
    return values;
  }
  template <Named E>
  static std::vector<std::string> GetEnumNames() {
    std::vector<std::string> names;
    for (E value : GetEnumArray<E>()) names.emplace_back(Name(value));
    return names;
  }
};
}
