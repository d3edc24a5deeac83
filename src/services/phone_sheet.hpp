#pragma once
#include "engine/dialog.hpp"
#include "engine/widgets.hpp"

namespace services {
// What the phone itself would ask: signing in, paying, watching a video. It lies above the whole game and stays when
// the scene changes. Answered with the text of the pressed button:
//   if (co_await AskPhone({.title = "Sign in", .text = "...", .buttons = {"Cancel", "Continue"}}) == "Continue") ...
class PhoneSheet : public engine::Dialog<std::string> {
 public:
  struct Options {
    std::string title, text;
    std::vector<std::string> buttons;  // the back key presses the first, the last is the main one
    std::string view = "PhoneSheet";   // or one made of it, whose own buttons answer, too
  };
  static PhoneSheet& Open(const Options& options);  // for whoever changes it while it is open; else AskPhone
  void Show(const Options& options);
  // Buttons that press themselves wherever they are offered: the start argument --phone.
  static std::vector<std::string>& Answers();

  engine::Ref<engine::Label> title, text;
  engine::Ref<engine::Object> buttons;
  FIELDS(Dialog, title, text, buttons)

  void Sample() override;

 protected:
  void FirstFrame() override;

 private:
  engine::Routine AnswerItself();
};
engine::Task<std::string> AskPhone(PhoneSheet::Options options);
}
