#include "ui/web/WebView.hpp"

#include "app/SystemInfoManager.hpp"
#include "app/utils/Extensions.hpp"
#include "engine/time.hpp"
#include "engine/world.hpp"
#include "services/browser.hpp"
#include "ui/ErrorCanvas.hpp"

namespace cribbage {
void WebView::Show(WebViewRequest request, const std::function<void()>& completionHandler, bool basicUrl) {
  if (SystemInfoManager::IsRuntimeEditor()) {
    services::OpenAddress(basicUrl ? request.url : request.urlWithQueryString());
    return EventExtensions::SafeInvoke(completionHandler);
  }
  const auto name = fmt::format("WebView_{:X}", Rng().Range(1000, 10000000));
  auto& view = engine::TheWorld().Add(name).Add<WebViewAndroid>();
  view.debugEnabled = true;
  LogInfo("New web view: {}->WebViewAndroid", name);
  view.LoadRequest(std::move(request));
}

void WebViewImpl::FirstFrame() {
  overlay = ActivityOverlay::Show();
  Note("Initializing");
  StartRoutine(WatchLoading());
  InitInternal();
}

void WebViewImpl::LoadRequest(WebViewRequest page) {
  if (isInitialized) return Load(page);
  Note("Queuing url: {}", Owner().name);
  request = std::move(page);
}
void WebViewImpl::HasStarted() {
  Note("Initialization Complete");
  if (std::exchange(isInitialized, true) || !request) return;
  Note("Loading url post initialzation");
  Load(*std::exchange(request, {}));
}
void WebViewImpl::Load(const WebViewRequest& page) {
  engine::TheClock().SetScale(0);
  hasTime = true;
  Note("Loading url: {}", Owner().name);
  LoadRequestInternal(page);
}

// A page that never comes must not keep the game for ever.
engine::Routine WebViewImpl::WatchLoading() {
  constexpr double kPatience = 30;
  co_await engine::RealSeconds(kPatience);
  if (!loaded) GiveUp("no answer");
}
void WebViewImpl::GiveUp(const std::string& reason) {
  LogWarning("{}: {}", Owner().name, reason);
  Close();
  ErrorCanvas::ShowOfflineConnection("WebView", reason);
}

void WebViewImpl::Close() {
  Note("Destroying: {}", Owner().name);
  GiveGameBack();
  Owner().Destroy();
}
void WebViewImpl::Destroyed() { GiveGameBack(); }
void WebViewImpl::GiveGameBack() {
  if (std::exchange(hasTime, false) && !WebView::keepsTimeStopped) engine::TheClock().SetScale(1);
  if (overlay) overlay->Dismiss();
}

void WebView::WebViewAndroid::Destroyed() {
  webView.reset();
  WebViewImpl::Destroyed();
}
void WebView::WebViewAndroid::LoadRequestInternal(const WebViewRequest& page) {
  if (page.requestType == WebViewRequest::RequestType::GET)
    webView->LoadURL(page.url);
  else
    webView->PostURL(page.url, page.postData);
}
void WebView::WebViewAndroid::onInitComplete(const std::string& message) {
  Note("onInitComplete: {}", message);
  HasStarted();
}
void WebView::WebViewAndroid::onLoadComplete(const std::string& message) {
  Note("onLoadComplete: {}", message);
  HasLoaded();
  SetVisibility(true);
}
void WebView::WebViewAndroid::onClosed(const std::string& message) {
  Note("onClosed: {}", message);
  Close();
}
}
