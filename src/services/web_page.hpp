#pragma once
#include <functional>
#include <memory>
#include <string>

namespace services {
// A web page over the game, as a phone's own web view shows it: starts hidden and reports through its listener.
class WebPage {
 public:
  class Listener {
   public:
    virtual ~Listener() = default;
    virtual void onInitComplete(const std::string& message) = 0;
    virtual void onLoadComplete(const std::string& message) = 0;
    virtual void onLoadFailed(const std::string& message) = 0;
    virtual void onNavigate(const std::string& url) = 0;
    virtual void onClosed(const std::string& message) = 0;
  };
  virtual ~WebPage() = default;
  virtual void Init() = 0;
  virtual void LoadURL(const std::string& url) = 0;  // "javascript:..." runs a script
  virtual void PostURL(const std::string& url, const std::string& body) = 0;
  virtual void SetVisibility(bool visible) = 0;
  virtual void SetMargins(int left, int top, int right, int bottom) = 0;

  // The listener must outlive the page. Tests put another maker in its place.
  using Maker = std::function<std::unique_ptr<WebPage>(Listener&)>;
  static Maker& Make();
};
}
