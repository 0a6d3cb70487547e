#include "Zendrik.Scripts/Features/Chat/ChatPreview.h"

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Layout.h"
#include "Engine/Interface/Text.h"
#include "Orvane.Framework/Text/Utf8.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Texts/TextChecks.h"
#include "Zendrik.Scripts/Features/Chat/ChatWindow.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/MapButton.h"
#include "Zendrik.Scripts/Interface/Components/FlaggedButton.h"
#include "Zendrik.Scripts/Interface/Hud/ButtonsInteractableController.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {
namespace {

const Register<PreviewChatMessageUIView, ChatPreviewUIView> classes;
const Services<ChatPreviewUIPresenter> services;

std::string WithoutTags(std::string_view text) {
  std::string plain;
  for (std::size_t open, close; (open = text.find('<')) != text.npos && (close = text.find('>', open)) != text.npos;) {
    plain += text.substr(0, open);
    text.remove_prefix(close + 1);
  }
  return plain.append(text);
}

void ShowAsMuchAsFits(Engine::Text& label, const std::string& text, float width) {
  const auto fits = [&](const std::string& shown) {
    label.SetText(shown);
    return label.PreferredWidth() <= width;
  };
  if (fits(text)) return;
  std::vector<std::size_t> ends;
  for (std::string_view rest = text; !rest.empty(); ends.push_back(text.size() - rest.size())) {
    Framework::TakeCharacter(rest);
  }
  const auto tooLong = std::ranges::partition_point(ends, [&](auto end) { return fits(text.substr(0, end) + "..."); });
  label.SetText(text.substr(0, tooLong == ends.begin() ? 0 : tooLong[-1]) + "...");
}

}  // namespace

void PreviewChatMessageUIView::DeclareFields(Framework::Fields<PreviewChatMessageUIView> fields) {
  using Self = PreviewChatMessageUIView;
  MembersAfter<UIView, &Self::Nickname, &Self::Body, &Self::LocalPlayerColor, &Self::OtherPlayerColor,
               &Self::SystemColor>()(fields);
}

void PreviewChatMessageUIView::Init(const ChatMessage& message, bool isOwn) const {
  Nickname->SetText(WithoutTags(message.User.Name));
  Nickname->SetColor(message.IsSystem() ? SystemColor : isOwn ? LocalPlayerColor : OtherPlayerColor);
  const float lead = Nickname->PreferredWidth() + Owner().Find<Engine::HorizontalLayout>()->Spacing();
  ShowAsMuchAsFits(*Body, TextBeautifyHelper::Beautify(Body->Font(), WithoutTags(message.Body)),
                   Owner().Rectangle()->Area().Width() - lead);
}

void ChatPreviewUIView::DeclareFields(Framework::Fields<ChatPreviewUIView> fields) {
  MembersAfter<UIView, &ChatPreviewUIView::Strip, &ChatPreviewUIView::Message>()(fields);
}

ChatPreviewUIPresenter::ChatPreviewUIPresenter(const ChatsData& chats, Shared::IUser& user, ChatUIPresenter& chat,
                                               MapBtnUIPresenter& mapButton, UIManager& uiManager,
                                               ButtonsInteractableController& buttons, AnalyticsModel& analytics)
    : _group(chats.ChatGroups.at(ChatsGroupType::Global)),
      _user(user),
      _chat(chat),
      _mapButton(mapButton),
      _buttons(buttons),
      _analytics(analytics),
      _tutorial(user.GetCounter("tutorial_end_ts"), [this] { FollowHud(); }),
      _name(user.Name(), [this] { ShowLastMessage(); }) {
  uiManager.Add(Views::ChatPreview, *this);
  UntilDisposed().Listen(mapButton.ViewIsShowed().Changed, [this](const bool&, const bool&) { FollowHud(); });
}

void ChatPreviewUIPresenter::FollowHud() {
  (IsTutorialComplete(_user) && _mapButton.ViewIsShowed().Value()) ? ShowView(false) : HideView(false);
}

void ChatPreviewUIPresenter::OnSetView() {
  _buttons.Add(ButtonGroup::PathBottomPanel, View()->Strip->Interactable);
}

void ChatPreviewUIPresenter::Subscribe() {
  for (ChatChannel* channel : _group.Channels) {
    Listen(channel->OnFetchHistory, [this] { ShowLastMessage(); });
    Listen(channel->OnReceiveMessage, [this](const ChatMessage&) { ShowLastMessage(); });
    Listen(channel->OnUserDataUpdated, [this](const PlayerCard&) { ShowLastMessage(); });
  }
  ShowLastMessage();
  OnClick(View()->Strip->Button, [this] {
    _chat.ShowView(false);
    _analytics.SendChatOpen();
    _analytics.SendScreenSwitch("chat");
  });
}

void ChatPreviewUIPresenter::ShowLastMessage() {
  if (!ViewIsShowed().Value()) return;
  const ChatMessage* newest = nullptr;
  for (const ChatChannel* channel : _group.Channels) {
    const std::deque<ChatMessage>& history = channel->GetHistory();
    if (!history.empty() && (!newest || history.back().Ts > newest->Ts)) newest = &history.back();
  }
  View()->Message->Owner().SetActive(newest);
  if (!newest) return;
  ChatMessage last = *newest;
  const bool isOwn = !last.IsSystem() && last.User.PublicId == _user.PublicId().Value();
  if (isOwn) last.User = PlayerCard::Of(_user);
  View()->Message->Init(last, isOwn);
}

}  // namespace Zendrik::Game
