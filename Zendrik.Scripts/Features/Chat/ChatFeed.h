#pragma once

#include "Zendrik.Scripts/Features/Chat/ChatsData.h"
#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"

namespace Engine {
class ScrollView;
}

namespace Zendrik::Game {

// One message. Its texts have their marks switched off: somebody else has written them.
struct ChatMessageUIView : UIView {
  // A notice has only the body, and its sender stands in front of that.
  Ref<Engine::Text> Nickname, Body, PowerScore;
  Ref<Engine::Image> Avatar;

  void Init(const ChatMessage& message) const;
  void SetUserInfo(const PlayerCard& user) const;

  static void DeclareFields(Framework::Fields<ChatMessageUIView> fields);
};

struct ChatFeedUIView : UIView {
  Ref<Engine::ScrollView> Scroll;
  Ref<Engine::Object> LocalPlayerMessageTemplate, PlayerMessageTemplate, SystemMessageTemplate, TimePanelTemplate;
  float TimePanelDelayInSeconds = 300;  // a shorter pause between two messages shows no time

  static void DeclareFields(Framework::Fields<ChatFeedUIView> fields);
};

// The messages of a group, with dates and times between them. It has entries only while it is shown.
class ChatFeedUIPresenter : public UIViewPresenter<ChatFeedUIView> {
 public:
  ChatFeedUIPresenter(Shared::IUser& user, const TimeModel& time) : _user(user), _time(time) {}

  void Init(const ChatsGroup& group);

 private:
  struct Entry {
    std::int64_t Sender, Ts;
    Ref<ChatMessageUIView> View;
    std::vector<Ref<Engine::Object>> Objects;  // with the panels above it
  };

  void Subscribe() override;
  void Unsubscribe() override { KeepLast(0); }
  void ShowMessages();
  void Add(ChatMessage message);
  void KeepLast(std::size_t count);
  void ScrollToEnd() const;

  // In the device's time zone, and in the form that the language gives under the term.
  std::string LocalTime(std::int64_t ts, std::string_view formatTerm) const;

  Shared::IUser& _user;
  const TimeModel& _time;
  const ChatsGroup* _group = nullptr;
  std::deque<Entry> _entries;
};

}  // namespace Zendrik::Game
