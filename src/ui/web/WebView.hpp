#pragma once
#include "engine/component.hpp"
#include "services/web_page.hpp"
#include "ui/Overlays.hpp"
#include "ui/web/WebViewRequest.hpp"

namespace cribbage {
// Opens a page and stops the game until it is closed.
class WebViewImpl : public engine::Component {
 public:
  void LoadRequest(WebViewRequest request);  // waits until the view has started
  void Close();
  bool debugEnabled = false;

 protected:
  virtual void InitInternal() = 0;
  virtual void SetCenterPositionWithScale(engine::Vec, engine::Vec) {}
  virtual void SetMargins(int, int, int, int) {}
  virtual void SetVisibility(bool) {}
  virtual void EvaluateJS(const std::string&) {}
  virtual void LoadRequestInternal(const WebViewRequest&) {}

  void FirstFrame() override;
  void Destroyed() override;
  void HasStarted();
  void HasLoaded() { loaded = true; }
  void GiveUp(const std::string& reason);
  template <class... A>
  void Note(fmt::format_string<const A&...> text, const A&... args) const {
    if (debugEnabled) LogInfo(text, args...);
  }

 private:
  void Load(const WebViewRequest& page);
  engine::Routine WatchLoading();
  void GiveGameBack();
  std::optional<WebViewRequest> request;
  bool isInitialized = false, loaded = false, hasTime = false;
  Ref<ActivityOverlay> overlay;
};

struct WebView {
  static inline bool keepsTimeStopped = false;  // also after the page has closed
  // On a desktop the page opens in the browser, and the handler runs at once; on a device it isn't told.
  static void Show(WebViewRequest request, const std::function<void()>& completionHandler = {}, bool basicUrl = false);
  class WebViewImplDefault;
  class WebViewAndroid;
};
class WebView::WebViewImplDefault : public WebViewImpl {
  void InitInternal() override {}
};

// The phone's own web view.
class WebView::WebViewAndroid : public WebViewImpl, services::WebPage::Listener {
  void Created() override { webView = services::WebPage::Make()(*this); }
  void Destroyed() override;
  void InitInternal() override { webView->Init(); }
  void SetMargins(int left, int top, int right, int bottom) override { webView->SetMargins(left, top, right, bottom); }
  void SetVisibility(bool visible) override { webView->SetVisibility(visible); }
  void EvaluateJS(const std::string& script) override { webView->LoadURL("javascript:" + script); }
  void LoadRequestInternal(const WebViewRequest& page) override;

  void onInitComplete(const std::string& message) override;
  void onLoadComplete(const std::string& message) override;
  void onLoadFailed(const std::string& message) override { GiveUp(message); }
  void onNavigate(const std::string& url) override { Note("onNavigate: {}", url); }
  void onClosed(const std::string& message) override;
  std::unique_ptr<services::WebPage> webView;
};
}
