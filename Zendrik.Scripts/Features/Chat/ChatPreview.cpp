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
  while (true) {
    const std::size_t open = text.find('<');
    if (open == text.npos) break;
    const std::size_t close = text.find('>', open);
    if (close == text.npos) break;
    plain += text.substr(0, open);
    text.remove_prefix(close + 1);
  }
  return plain.append(text);
}

// A text can be cut at its beginning, and after each character, which may have several bytes: "für" gives 0, 1, 3, 4.
std::vector<std::size_t> PlacesToCut(std::string_view text) {
  std::vector<std::size_t> places{0};
  std::string_view rest = text;
  while (!rest.empty()) {
    Framework::TakeCharacter(rest);
    places.push_back(text.size() - rest.size());
  }
  return places;
}

void ShowAsMuchAsFits(Engine::Text& label, const std::string& text, float width) {
  const auto fits = [&](const std::string& shown) {
    label.SetText(shown);
    return label.PreferredWidth() <= width;
  };
  if (fits(text)) return;

  // Find the longest beginning of the text that fits together with "...". `places` says after how many bytes the text
  // can be cut: 0, 1, 2 and so on. The place 0 needn't be tried: if nothing else fits, only "..." is shown.
  const std::vector<std::size_t> places = PlacesToCut(text);
  const auto cutAt = [&](std::size_t place) { return text.substr(0, place) + "..."; };
  const auto firstTooWide =
      std::partition_point(places.begin() + 1, places.end(), [&](std::size_t place) { return fits(cutAt(place)); });
  const std::size_t lastFitting = *std::prev(firstTooWide);
  label.SetText(cutAt(lastFitting));
}

}  // namespace

void PreviewChatMessageUIView::DeclareFields(Framework::Fields<PreviewChatMessageUIView> fields) {
  using Self = PreviewChatMessageUIView;
  MembersAfter<UIView, &Self::Nickname, &Self::Body, &Self::LocalPlayerColor, &Self::OtherPlayerColor,
               &Self::SystemColor>()(fields);
}

void PreviewChatMessageUIView::Init(const ChatMessage& message, bool isOwn) const {
  Nickname->SetText(WithoutTags(message.User.Name));
  if (message.IsSystem()) {
    Nickname->SetColor(SystemColor);
  } else {
    Nickname->SetColor(isOwn ? LocalPlayerColor : OtherPlayerColor);
  }
  // The game's own messages come from "Radio". A player may take this name too, but their texts never get this color.
  Body->SetColor(message.IsSystem() ? SystemColor : Engine::Color());

  const float widthOfName = Nickname->PreferredWidth() + Owner().Find<Engine::HorizontalLayout>()->Spacing();
  const std::string text = TextBeautifyHelper::Beautify(Body->Font(), WithoutTags(message.Body));
  ShowAsMuchAsFits(*Body, text, Owner().Rectangle()->Area().Width() - widthOfName);
}

void ChatPreviewUIView::DeclareFields(Framework::Fields<ChatPreviewUIView> fields) {
  MembersAfter<UIView, &ChatPreviewUIView::Strip, &ChatPreviewUIView::Message>()(fields);
}

// FollowHud shows the line with the newest message, but only after the tutorial.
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

// The line with the newest message appears and disappears together with the map button.
void ChatPreviewUIPresenter::FollowHud() {
  const bool isNeeded = IsTutorialComplete(_user) && _mapButton.ViewIsShowed().Value();
  if (isNeeded) {
    ShowView(/*useAnimation=*/false);
  } else {
    HideView(/*useAnimation=*/false);
  }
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
    _chat.ShowView(/*useAnimation=*/false);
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

  // The player's own message shows the present name, even if the server doesn't know it yet.
  ChatMessage last = *newest;
  const bool isOwn = !last.IsSystem() && last.User.PublicId == _user.PublicId().Value();
  if (isOwn) last.User = PlayerCard::Of(_user);
  View()->Message->Init(last, isOwn);
}

}  // namespace Zendrik::Game
