#pragma once
#include "progression/badges/BreadcrumbController.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
class IBreadcrumbView {
 public:
  virtual ~IBreadcrumbView() = default;
  virtual std::vector<BredcrumbEventType> BredcrumbType() const = 0;
  virtual std::string NotificationObjectID() const = 0;
};

// Shows its badge while there is something new. `Challenges Button ChallengesViewObject` with a child Badge.
class BreadcrumbBaseViewObject : public Component, public IBreadcrumbView {
 public:
  Ref<Object> breadcrumpView;  // the child `Badge`
  void ListFields(engine::FieldList& fields) override;
  virtual void SetBreadcrumbState(bool state);
  virtual void UpdateData() = 0;

 protected:
  void Created() override { SetBreadcrumbState(false); }
  void Enabled() override;
  void Disabled() override { subscription.Drop(); }
  void FirstFrame() override { UpdateData(); }

 private:
  Subscription subscription;
};

// Counts what is new of some kinds.
class CountingViewObject : public BreadcrumbBaseViewObject {
 public:
  Ref<Label> eventCountText;  // its child `Count`
  void ListFields(engine::FieldList& fields) override;
  std::string NotificationObjectID() const override { return {}; }
  void UpdateData() override;
};
class ChallengesViewObject : public CountingViewObject {
 public:
  std::vector<BredcrumbEventType> BredcrumbType() const override {
    return {BredcrumbEventType::ChallengeComplete, BredcrumbEventType::ChallengeNew};
  }
};
class NavigationViewObject : public CountingViewObject {
 public:
  std::vector<BredcrumbEventType> navigationType;
  FIELDS(CountingViewObject, navigationType)
  std::vector<BredcrumbEventType> BredcrumbType() const override { return navigationType; }
};
}
