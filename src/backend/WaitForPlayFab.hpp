/*
 * Carries the outcome of a callback-style request to whoever waits for it. Sender and waiter hold
 * copies of one handle whose state is shared, so what one copy completes the others see. The
 * PlayFab handles can be awaited, while WaitForResult is polled through IsComplete(). The signin
 * result is a plain value in which a missing error means success.
 */
#pragma once
#include <optional>

#include "app/records/PlayFab.hpp"
#include "engine/task.hpp"

namespace cribbage {
// Hands out the end of a request; its copies are one wait: co_await wait.End().
class WaitForPlayFabCompletion {
 public:
  void Complete() const { state->end.Set(); }
  // The error is stored before the end is set, so a waiter that resumes already finds it.
  void Complete(const PlayFabError& error) const { state->error = error, state->end.Set(); }
  bool IsComplete() const { return state->end.Done(); }
  engine::Task<> End() const { return state->end.Get(); }
  const std::optional<PlayFabError>& error() const { return state->error; }

 private:
  struct State : Counted {
    engine::Completion<> end;
    std::optional<PlayFabError> error;
  };
  Ptr<State> state = New<State>();
};

// The same with what came of it, or nothing.
template <class T>
class WaitForPlayFabResult : public WaitForPlayFabCompletion {
 public:
  using WaitForPlayFabCompletion::Complete;
  // Kept first and ended last, for a waiter may read result() as soon as it wakes; an empty value
  // ends the wait without a result.
  void Complete(std::optional<T> value) const { *kept = std::move(value), Complete(); }
  const std::optional<T>& result() const { return *kept; }

 private:
  std::shared_ptr<std::optional<T>> kept = std::make_shared<std::optional<T>>();
};

template <class TResult, class TError>
class WaitForResult {
 public:
  // TResult and TError have to be different types, or the two overloads would clash.
  void Complete(TResult result) const { state->result = std::move(result), state->complete = true; }
  void Complete(TError error) const { state->error = std::move(error), state->complete = true; }
  bool IsComplete() const { return state->complete; }
  const std::optional<TResult>& result() const { return state->result; }
  const std::optional<TError>& error() const { return state->error; }

 private:
  struct State {
    bool complete = false;
    std::optional<TResult> result;
    std::optional<TError> error;
  };
  std::shared_ptr<State> state = std::make_shared<State>();
};

// How a login ended.
class PlayFabSigninResult {
 public:
  static PlayFabSigninResult ResultWithSuccess() { return {}; }
  static PlayFabSigninResult ResultWithError(PlayFabError error) {
    PlayFabSigninResult result;
    result.error = std::move(error);
    return result;
  }
  bool IsError() const { return error.has_value(); }
  bool IsSuccess() const { return !error; }
  std::string ErrorMessage() const { return error ? error->ErrorMessage : std::string(); }
  std::optional<PlayFabError> error;
};
}
