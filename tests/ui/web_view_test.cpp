#include "engine/robot.hpp"
#include "services/browser.hpp"
#include "services/device.hpp"
#include "tests/engine/run.hpp"
#include "ui/ErrorCanvas.hpp"
#include "ui/web/WebView.hpp"

namespace cribbage {
static const WebViewRequest::Parameters parameters{{"b", "x y"}, {"a", "1"}};

TEST(WebViewRequests, EscapeTheirAddressButNotTheirBody) {
  EXPECT_EQ(WebViewRequest::GetRequest("http://x", parameters).urlWithQueryString(), "http://x?b=x%20y&a=1");
  EXPECT_EQ(WebViewRequest::GetRequest("http://x").urlWithQueryString(), "http://x?");
  EXPECT_EQ(WebViewRequest::PostRequest("http://x", parameters).postData, "b=x y&a=1");
}

TEST(WebViews, OpenTheBrowserOnADesktop) {
  services::TheDevice().facts.platform = services::RuntimePlatform::Editor;
  bool told = false;
  WebView::Show(
      WebViewRequest::GetRequest("http://x"), [&] { told = true; }, true);
  EXPECT_TRUE(told);
  EXPECT_EQ(services::LastOpenedAddress(), "http://x");
}

TEST(WebViews, StopTheGameUntilTheyAreClosed) {
  WebView::Show(WebViewRequest::GetRequest("http://x"));
  engine::Robot robot;
  robot.WaitFor("WebPage/Close");
  EXPECT_EQ(engine::TheClock().Scale(), 0);
  EXPECT_TRUE(engine::TheWorld().Find("ActivityOverlay"));
  robot.Press("WebPage/Close");
  robot.Wait(.1);
  EXPECT_EQ(engine::TheClock().Scale(), 1);
  EXPECT_FALSE(engine::TheWorld().Find("ActivityOverlay"));
  EXPECT_FALSE(engine::TheWorld().Find("WebPage"));
}

TEST(WebViews, ShowTheirHostOnlyAndLieBelowErrors) {
  const std::string address = "https://help.example/contact?tags=a&deviceType=b";
  WebView::Show(WebViewRequest::GetRequest(address));
  engine::Robot robot;
  robot.WaitFor("WebPage/Browser");
  EXPECT_EQ(robot.Find("WebPage/Address")->Get<engine::Label>()->text, "help.example");
  robot.Press("WebPage/Browser");
  EXPECT_EQ(services::LastOpenedAddress(), address);
  ErrorCanvas::Show("M");
  robot.WaitFor("ErrorDialog/Close", 2);
  robot.Press("ErrorDialog/Close");
}

TEST(WebViews, GiveTheGameBackWhenThePageDoesntCome) {
  struct SilentPage : services::WebPage {
    explicit SilentPage(Listener& listener) : listener(listener) {}
    void Init() override { listener.onInitComplete(""); }
    void LoadURL(const std::string&) override {}
    void PostURL(const std::string&, const std::string&) override {}
    void SetVisibility(bool) override {}
    void SetMargins(int, int, int, int) override {}
    Listener& listener;
  };
  services::TheDevice().Report(services::Reachability::NotReachable);
  for (double patience : {2., 31.}) {
    WebView::Show(WebViewRequest::GetRequest("http://x"));
    RunFor(patience, .1);
    EXPECT_EQ(engine::TheClock().Scale(), 1);
    auto* error = engine::TheWorld().FindFirst<ErrorCanvas>();
    ASSERT_TRUE(error);
    error->Dismiss();
    RunFor(.1);
    services::WebPage::Make() = [](auto& listener) { return std::make_unique<SilentPage>(listener); };
  }
}
}
