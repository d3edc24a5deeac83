#pragma once
#include "base/archive.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// A row that sends a script what was typed, as JSON.
class UIRequestElements : public Component {
 public:
  Ref<Button> checkDataButton, sendRequestButton;
  Ref<TextField> requestData, requestMethod;
  FIELDS(Component, checkDataButton, sendRequestButton, requestData, requestMethod)
};

// On the same row. Nothing is sent that doesn't fit the script's argument.
class RequestTournamentRow : public Component {
 public:
  void CheckSendingData() { CheckProcess(); }
  void SendRequestData();
  bool CheckProcess();

 protected:
  void FirstFrame() override;
  virtual std::string Request() const = 0;
  virtual std::string Example() const = 0;
  virtual std::optional<Json> Parsed(const std::string& text) const = 0;  // nothing for what doesn't fit

 private:
  Ref<UIRequestElements> _uIRequestElements;
};
template <class T>
class RequestTournamentButton : public RequestTournamentRow {
  std::optional<Json> Parsed(const std::string& text) const override {
    constexpr JsonForm kBrief{.brief = true};  // the script knows what holds for what was left out
    T value{};
    return FromText(text, value).empty() ? std::optional(ToJson(value, kBrief)) : std::nullopt;
  }
};
}
