#pragma once
#include <deque>

#include "app/NotificationName.hpp"
#include "progression/toasters/ToasterMessageView.hpp"

namespace cribbage {
// Shows short messages one after the other, over every scene.
class ToasterMessagesController : public Component {
 public:
  struct ToasterMessage {
    std::string Text, Icon, IconPrefab;  // a picture or a template, or neither
  };
  void EnqueueMessage(ToasterMessage message);

  Ref<ToasterMessageView> _messageView;
  Ref<Canvas> _canvas;
  FIELDS(Component, _messageView, _canvas)

 protected:
  void Created() override;
  void Sample() override { _canvas->SetEnabled(true); }

 private:
  void ProcessQueue();
  engine::Routine ShowMessage(ToasterMessage message);
  bool _isShowingMessage = false;
  std::deque<ToasterMessage> _messagesQueue;
};

// Turns what happens in the game into messages.
class ToasterMessagesScheduler : public Component {
 public:
  static constexpr NotificationName PostToasterMessageNotificationName{"PostToasterMessageNotification"};
  engine::View _challengeRechargedIcon;
  engine::Art _dailyGoalCompletedIcon, _achievementCompletedIcon;
  FIELDS(Component, _challengeRechargedIcon, _dailyGoalCompletedIcon, _achievementCompletedIcon)

 protected:
  void Created() override;

 private:
  void Enqueue(std::string text, std::string icon = {}, std::string iconPrefab = {});
  Subscription copied;
};
}
