#include "services/web_page.hpp"

#include "engine/template.hpp"
#include "engine/widgets.hpp"
#include "services/browser.hpp"
#include "services/device.hpp"

namespace services {
using namespace engine;

// Stands in for the page: its address, its state, and the way to the system's own browser.
class WebPageWindow : public Component {
 public:
  Ref<Label> address, state;
  Ref<Button> browser, close;
  Ref<Object> sheet;
  FIELDS(Component, address, state, browser, close, sheet)
  void Sample() override {
    address->text = "cribbage.example";
    state->text = "This page opens in your browser.";
    browser->clicked = close->clicked = [this] { Owner().Destroy(); };
  }
};
REGISTER(WebPageWindow)

static std::string HostOf(const std::string& url) {
  const auto scheme = url.find("://");
  const auto start = scheme == url.npos ? 0 : scheme + 3;
  return url.substr(start, url.find_first_of("/?#", start) - start);
}

class LocalWebPage : public WebPage {
 public:
  explicit LocalWebPage(Listener& listener) : listener(listener), window(Open<WebPageWindow>("WebPage")) {
    window->sheet->SetActive(false);
    window->browser->clicked = [this] { OpenAddress(page); };
    window->close->clicked = [this] { this->listener.onClosed("by the player"); };
  }
  ~LocalWebPage() override {
    if (window) window->Owner().Destroy();
  }

  void Init() override { window->StartRoutine(Start()); }
  void LoadURL(const std::string& url) override {
    if (url.starts_with("javascript:")) return;
    page = url;
    window->address->text = HostOf(url);
    window->state->text = "Loading...";
    window->StartRoutine(Load());
  }
  void PostURL(const std::string& url, const std::string&) override { LoadURL(url); }
  void SetVisibility(bool visible) override { window->sheet->SetActive(visible); }
  void SetMargins(int left, int top, int right, int bottom) override {
    window->sheet->place.inset = {float(left), float(top), float(right), float(bottom)};
  }

 private:
  Routine Start() {
    co_await NextFrame();
    listener.onInitComplete("local");
  }
  Routine Load() {
    co_await RealSeconds(.4);
    if (TheDevice().LastReport() == Reachability::NotReachable) {
      listener.onLoadFailed("there is no connection");
      co_return;
    }
    window->state->text = "This page opens in your browser.";
    listener.onLoadComplete(page);
  }
  Listener& listener;
  std::string page;
  Ref<WebPageWindow> window;
};

WebPage::Maker& WebPage::Make() {
  static Maker maker = [](Listener& listener) { return std::make_unique<LocalWebPage>(listener); };
  return maker;
}
}
