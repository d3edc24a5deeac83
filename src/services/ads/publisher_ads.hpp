#pragma once
#include <functional>
#include <string>

namespace services {
// A second source of ads: its answers are handed to the network, which lets them compete.
class PublisherAds {
 public:
  struct Request {
    std::string slot;
    int width = 0, height = 0;  // of a video; none for an interstitial
  };
  struct Answer {
    bool isFilled = false;
    std::string response;       // for the network, also when there is no ad
    std::string code, message;  // why there is none
  };
  virtual ~PublisherAds() = default;
  virtual void Start(const std::string& application, const std::string& network) = 0;
  virtual void EnableTesting() = 0;
  virtual void Load(const Request& request, std::function<void(const Answer&)> answered) = 0;  // it may be never
};
PublisherAds& ThePublisherAds();
}
