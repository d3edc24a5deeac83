#include "app/utils/Extensions.hpp"

namespace cribbage {
engine::Routine Extensions::RunThrowingIterator(engine::Routine routine,
                                                std::function<void(const std::exception&)> errorHandler) {
  try {
    co_await routine;
  } catch (const std::exception& error) {
    errorHandler(error);
  }
}
}
