#include "services/phone_sheet.hpp"

#include "engine/world.hpp"

namespace services {
using namespace engine;
REGISTER(PhoneSheet)

static std::string TextOf(const Tap& button) {
  const auto* label = button.Owner().GetInChildren<Label>();
  return label ? std::string(label->text) : button.Owner().name;
}

void PhoneSheet::Show(const Options& options) {
  if (!options.title.empty()) title->text = options.title;
  text->text = options.text;
  for (auto& word : options.buttons) {
    const bool isMain = &word == &options.buttons.back();
    auto& button = Make<Tap>(isMain ? "PhoneMainButton" : "PhoneButton", *buttons);
    button.back = &word == &options.buttons.front();
    button.Owner().GetInChildren<Label>()->text = word;
  }
}
void PhoneSheet::Sample() {
  if (!buttons->Children().empty()) return;  // it has its own
  Show({.title = "Sign in", .text = "Cribbage would like to know your name and picture.", .buttons = {"Cancel", "OK"}});
}

void PhoneSheet::FirstFrame() {
  for (auto* button : Owner().GetAllInChildren<Tap>(true))
    button->clicked = [this, button] { Finish(TextOf(*button)); };
  StartRoutine(AnswerItself());
}
Routine PhoneSheet::AnswerItself() {
  constexpr double kLongEnoughToBeSeen = .6;
  co_await RealSeconds(kLongEnoughToBeSeen);
  for (auto* button : Owner().GetAllInChildren<Tap>())
    if (const auto& known = Answers(); std::find(known.begin(), known.end(), TextOf(*button)) != known.end())
      co_return button->Click();
}
std::vector<std::string>& PhoneSheet::Answers() {
  static std::vector<std::string> answers;
  return answers;
}

PhoneSheet& PhoneSheet::Open(const Options& options) {
  auto& sheet = engine::Open<PhoneSheet>(options.view);
  TheWorld().Keep(sheet.Owner());
  sheet.Show(options);
  return sheet;
}
Task<std::string> AskPhone(PhoneSheet::Options options) { return PhoneSheet::Open(options).Result(); }
}
