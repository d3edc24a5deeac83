#include "base/log.hpp"
#include "engine/world.hpp"
#include "start/StartApplicationLoadingQueue.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
class CloseGameButton : public Component {
  void Created() override {
    Owner().Get<Button>()->clicked = [] { engine::TheWorld().isOver = true; };
  }
};
REGISTER(CloseGameButton)

static std::string TextOf(std::exception_ptr error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& e) {
    return e.what();
  } catch (...) {
    return "unknown error";
  }
}

// Made without the asset services, which may be what failed.
void LoadSequenceErrorHandler::SendError(std::exception_ptr error) {
  const auto text = TextOf(error);
  LogError("[Loading Sequence ERROR] =======> {}", text);
  if (text != engine::Cancelled().what()) engine::Open("StartFailedDialog");
}
}
