#pragma once
#include "base/archive.hpp"

namespace cribbage {
// The negative ones are made on this side only.
ENUMERATION(APIErrorCode, Unknown, AccessDenied, MissingParameter, NotFound, InvalidRequest, NotImplemented,
            AssertionError, NestedError, InterServiceCommunicationError, InternalServerError, ProfaneName = 1000,
            JoinNonOpenTournamentError = 3000, TournamentRepeatedLeaveError, TournamentRepeatedJoinError,
            IncrementScoreAfterLeavingTournamentError, IncrementScoreAfterTournamentEndError,
            NetworkError = -2147483648, InternalSDKError, UnexpectedResponseFormat)

struct APIError {
  APIErrorCode ErrorCode = APIErrorCode::Unknown;
  std::string Name, Message;
  std::shared_ptr<APIError> InternalError;
  int HttpStatus = 0;  // of the reply; 0 without one
  void Fields(Archive& a) {
    a("errorCode", ErrorCode), a("name", Name), a("errorMessage", Message), a("internalError", InternalError);
  }
};

// A result or an error, never both.
template <class T>
struct APIResponse {
  std::optional<T> Result;
  std::optional<APIError> Error;
  static APIResponse Response(T result) { return {std::move(result), {}}; }
  static APIResponse ErrorResponse(APIError error) { return {{}, std::move(error)}; }
};

struct BasicSuccessResponse {
  bool Success = false;
  void Fields(Archive& a) { a("success", Success); }
};
}
