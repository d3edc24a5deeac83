/*
 * Declares the static calls that report login attempts, their results and the choices made on
 * login screens. Results arrive as finished texts or as a bool that the source turns into words.
 * No state is kept between calls.
 */
#pragma once
#include "analytics/events/EventPipeline.hpp"

namespace cribbage {
struct LoginEvents : EventPipeline {
  static void FacebookManager_OnLoginCompleted(const std::string& id, const std::string& email);
  static void Log_LoginResult(std::string_view result);  // "LoginNew" or "LoginReturning"
  static void Login_recurringLoginScreen(bool loggedIn);
  static void Login_LoginAttemptResult(std::string_view loginState);
  static void Login_LoginFailed(std::string_view failure);

  static void Health_FB_Login_Attempt(std::string_view result);
  static void Health_PF_Login_Attempt(std::string_view result);
  static void Health_FB_Login_InvalidTokenDialog(std::string_view result);
  static void Health_FB_Login_InvalidTokenDialog_Retry(std::string_view result);

  // The login screen of the first run.
  static void Log_Tutorial_LoginDisplayed();
  // Sends nothing unless the first run is under way.
  static void Log_Tutorial_LoginResult(std::string_view result);
  // The caller picks the event name, and this one is sent at any time.
  static void FTUE_LoginButtonOrder(const std::string& eventName, std::string_view result);
  static void FTUE_guestLoginConfirmation(bool logIn);
};
}
