/*
 * Reports logins, their failures and the login screens of the first run, with one event for each
 * call. Some events go through SendAndShow and so also appear on the gameplay page of the debug
 * console; the rest use Send alone. Two of the tutorial events depend on the stored first-run
 * flag, which must be set before they are called.
 */
#include "analytics/events/LoginEvents.hpp"

namespace cribbage {
using enum EnumAnalyticType;

void LoginEvents::FacebookManager_OnLoginCompleted(const std::string& id, const std::string& email) {
  Send("Login", {}, "provider", "facebook", "identifier", id, "email", email);
}
void LoginEvents::Log_LoginResult(std::string_view result) { Send("LoginResult", 1, "Result", result); }
void LoginEvents::Login_recurringLoginScreen(bool loggedIn) {
  // The flag becomes a word, so leaving the screen is reported as "Dismissed" and not as a failed
  // login.
  SendAndShow(gamePlay, "Login_RecurringLoginScreen", 1, "Result", loggedIn ? "Login" : "Dismissed");
}
void LoginEvents::Login_LoginAttemptResult(std::string_view loginState) {
  SendAndShow(gamePlay, "Login_LoginAttemptResult", 1, "Result", loginState);
}
void LoginEvents::Login_LoginFailed(std::string_view failure) {
  SendAndShow(gamePlay, "Login_LoginFailed", 1, "Result", failure);
}

void LoginEvents::Health_FB_Login_Attempt(std::string_view result) {
  Send("Health_FB_Login_Attempt", 1, "Result", result);
}
void LoginEvents::Health_PF_Login_Attempt(std::string_view result) {
  Send("Health_PF_Login_Attempt", 1, "Result", result);
}
void LoginEvents::Health_FB_Login_InvalidTokenDialog(std::string_view result) {
  Send("Health_FB_Login_InvalidTokenDialog", 1, "Result", result);
}
void LoginEvents::Health_FB_Login_InvalidTokenDialog_Retry(std::string_view result) {
  Send("Health_FB_Login_InvalidTokenDialog_Retry", 1, "Result", result);
}

void LoginEvents::Log_Tutorial_LoginDisplayed() {
  // Outside the first run this does nothing, so the login screen can call it without asking first.
  if (IsRunningFTUE()) Send("FTUE_LoginDisplayed", {});
}
void LoginEvents::Log_Tutorial_LoginResult(std::string_view result) {
  if (IsRunningFTUE()) Send("FTUE_LoginResult", 1, "Result", result);
}
void LoginEvents::FTUE_LoginButtonOrder(const std::string& eventName, std::string_view result) {
  // The name comes from the caller and goes out unchanged, without a prefix. The first-run flag is
  // not checked here, so that is up to the caller.
  Send(eventName, 1, "Result", result);
}
void LoginEvents::FTUE_guestLoginConfirmation(bool logIn) {
  SendAndShow(gamePlay, "FTUE_GuestLoginConfirmation", 1, "Result", logIn ? "Login" : "Play as Guest");
}
}
