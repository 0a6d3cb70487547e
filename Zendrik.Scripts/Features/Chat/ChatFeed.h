#pragma once

#include "Zendrik.Scripts/Features/Chat/ChatsData.h"
#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"

namespace Engine {
class ScrollView;
}

namespace Zendrik::Game {

// The text comes from a player, so tags such as "<size=900%>" must have no effect in it.
struct ChatMessageUIView : UIView {
  // A message of the game itself, such as "Maintenance in 10 min", is shown by Body alone. The other members are null
  // then.
  Ref<Engine::Text> Nickname, Body, PowerScore;
  Ref<Engine::Image> Avatar;

  void Init(const ChatMessage& message) const;
  void SetUserInfo(const PlayerCard& user) const;

  static void DeclareFields(Framework::Fields<ChatMessageUIView> fields);
};

struct ChatFeedUIView : UIView {
  Ref<Engine::ScrollView> Scroll;
  Ref<Engine::Object> LocalPlayerMessageTemplate, PlayerMessageTemplate, SystemMessageTemplate, TimePanelTemplate;
  float TimePanelDelayInSeconds = 300;  // the time is shown again after a pause of this length

  static void DeclareFields(Framework::Fields<ChatFeedUIView> fields);
};

class ChatFeedUIPresenter : public UIViewPresenter<ChatFeedUIView> {
 public:
  ChatFeedUIPresenter(Shared::IUser& user, const TimeModel& time) : _user(user), _time(time) {}

  void Init(const ChatsGroup& group);

 private:
  struct Entry {
    std::int64_t Sender, Ts;  // who has sent the message, and when
    Ref<ChatMessageUIView> View;
    std::vector<Ref<Engine::Object>> Objects;  // the message, and the date and time above it
  };

  void Subscribe() override;
  void Unsubscribe() override { KeepLast(0); }
  void OnReceiveMessage(const ChatMessage& message);
  bool IsNearEnd() const;
  void ShowMessages();
  void Add(ChatMessage message);
  void AddDateAndTime(Entry& entry) const;
  Engine::Object& AddCopyOf(const Ref<Engine::Object>& source, Entry& entry) const;
  void KeepLast(std::size_t count);
  void ScrollToEnd() const;

  std::string LocalTime(std::int64_t ts, std::string_view formatTerm) const;

  Shared::IUser& _user;
  const TimeModel& _time;
  const ChatsGroup* _group = nullptr;
  std::deque<Entry> _entries;
};

}  // namespace Zendrik::Game
