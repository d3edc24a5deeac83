#pragma once

namespace cribbage {
// FIXME: accounts can't be deleted before there are any.
struct ConfirmDeleteDialog {
  static void Show() {}
};
}
