#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/archive.hpp"

// What the social network answers, under its own names.
namespace cribbage {
struct FacebookError {
  std::string message, type;
  int code = 0, error_subcode = 0;
  std::string error_subtitle, error_user_msg, fbtrace_id;
  static constexpr int InvalidToken = 190;
  void Fields(Archive& a);
};

struct FacebookSigninResult {
  std::optional<FacebookError> error;
  bool IsCancelled = false;
  bool IsError() const { return bool(error); }
  bool IsSuccess() const { return !error && !IsCancelled; }
  bool IsInvalidToken() const { return error && error->code == FacebookError::InvalidToken; }
  std::string ErrorMessage() const { return error ? error->message : ""; }
  static FacebookSigninResult ResultWithSuccess() { return {}; }
  static FacebookSigninResult ResultWithCancelled() { return {.IsCancelled = true}; }
  static FacebookSigninResult ResultWithError(FacebookError error) { return {.error = std::move(error)}; }
  static FacebookSigninResult ResultWithError(const std::string& message) {
    return {.error = FacebookError{.message = message}};
  }
};

struct FacebookCurrency {
  int currency_offset = 0;
  float usd_exchange = 0, usd_exchange_inverse = 0;
  std::string user_currency;
  void Fields(Archive& a);
};
struct FacebookPermission {
  std::string permission, status;
  void Fields(Archive& a);
};
struct FacebookPermissions {
  std::vector<FacebookPermission> data;
  void Fields(Archive& a);
};
struct FacebookProfileReply {
  std::string id, name, email, first_name;
  FacebookCurrency currency;
  FacebookPermissions permissions;
  void Fields(Archive& a);
};
struct FacebookUserProfile {
  std::string id, name, first_name, email;
  FacebookCurrency currency;
  std::vector<std::string> permissions;  // the granted ones
};
}
