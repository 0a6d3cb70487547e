#include "Zendrik.Scripts/Features/Friends/RatingsPanel.h"

#include "Engine/Interface/Image.h"
#include "Engine/Interface/ScrollView.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Messages/FriendsMessages.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarImage.h"
#include "Zendrik.Scripts/Features/Friends/ProfileViewDescriptions.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {
namespace {

struct RatingListItemModel : ModelAsset {
  RectTransformReactivePropertyAsset Avatar;
  StringReactivePropertyAsset Nickname;
  Int32ReactivePropertyAsset RankOrder;  // 1 for the strongest player
  Int32ReactivePropertyAsset RankState;  // 0 to 2 for the first three players, 3 for all others
  Int64ReactivePropertyAsset PowerScore;
  SpriteReactivePropertyAsset RatingPointsIcon;
  BooleanReactivePropertyAsset IsPlayer, IsSelectedToRemove;
  VoidCommandAsset RemoveFriend, Select;

  using Self = RatingListItemModel;
  static constexpr Members<&Self::Avatar, &Self::Nickname, &Self::RankOrder, &Self::RankState, &Self::PowerScore,
                           &Self::RatingPointsIcon, &Self::IsPlayer, &Self::IsSelectedToRemove, &Self::RemoveFriend,
                           &Self::Select>
      DeclareFields;
};

const Register<RatingsPanelViewModel> classes;

}  // namespace

// A row of the list. When the player scrolls, the rows that can't be seen anymore are used for other friends.
class RatingsPanelViewModel::RatingListItemViewModel : public ExistingViewModel<RatingListItemModel>,
                                                       public IScrollItem {
 public:
  RatingListItemViewModel(UIBindingBrain& view, RatingsPanelViewModel& panel) : ExistingViewModel(view), _panel(panel) {
    OnCommand(Model().Select, [this] { OnSelect(); });
    OnCommand(Model().RemoveFriend, [this] { _panel.StartTask(_panel.RemoveFriend(_publicId)); });
  }

  bool IsFree() const { return !TemplateInstance()->IsActive(); }
  Engine::Rectangle& ItemRoot() override { return *TemplateInstance()->Rectangle(); }

  // Called when the row comes into view.
  void Init(int position) override {
    const auto& [info, order] = _panel._entries[static_cast<std::size_t>(position)];
    _publicId = info.PublicId;
    TemplateInstance()->SetActive(true);
    Model().RankOrder.SetValue(order + 1);
    Model().RankState.SetValue(std::min(order, 3));  // the first three have a look of their own
    Model().Nickname.SetValue(info.Name);
    Model().PowerScore.SetValue(info.PowerScore);
    Model().RatingPointsIcon.SetValue(_panel._powerIcon);
    Model().IsPlayer.SetValue(_publicId == _panel._user.PublicId().Value());
    // If a friend's picture can't be loaded, one of the game's own avatars is shown instead.
    const bool useRandomAsFallback = !Model().IsPlayer;
    ShowAvatar(*Model().Avatar.Value()->Owner().Find<Engine::Image>(), info.AvatarId, useRandomAsFallback);
    Model().IsSelectedToRemove.SetValue(_publicId == _panel._selected);
  }
  void Release(int) override {
    if (Engine::Object* const view = TemplateInstance()) view->SetActive(false);
  }

 private:
  // A second tap takes back the offer to remove this friend.
  void OnSelect() {
    const bool canRemove = !Model().IsPlayer && !Model().IsSelectedToRemove;
    _panel.Select(canRemove ? _publicId : 0);
  }

  RatingsPanelViewModel& _panel;
  std::int64_t _publicId = 0;
};

RatingsPanelViewModel::RatingsPanelViewModel(const ViewParent& parent, Shared::IUser& user,
                                             CommandManagerModel& commands)
    : MultipleViewModel(parent), _user(user), _commands(commands) {}

RatingsPanelViewModel::~RatingsPanelViewModel() = default;

bool RatingsPanelViewModel::HasNews() const {
  for (const auto& [id, knownFriend] : _user.ReadOnly().UserFriends.Friends) {
    if (!knownFriend.Viewed.Value()) return true;
  }
  return false;
}

// Lists the player and all friends, the strongest first.
void RatingsPanelViewModel::HandleInstanceCreation() {
  _entries = {{PlayerCard::Of(_user)}};
  for (const auto& [id, knownFriend] : _user.ReadOnly().UserFriends.Friends) {
    const bool hasPlayer = knownFriend.User.PublicId.Value() != 0;  // an empty record has the id 0
    if (hasPlayer) _entries.push_back({PlayerCard::Of(knownFriend.User)});
  }

  // Players with the same power are sorted by their ids, so that all of them see the same order.
  std::ranges::sort(_entries, {},
                    [](const Entry& entry) { return std::pair(-entry.Info.PowerScore, entry.Info.PublicId); });
  int order = 0;
  for (Entry& entry : _entries) {
    entry.Order = order;
    ++order;
  }

  // A tap beside the rows hides the button that removes a friend.
  OnCommand(Model().Click, [this] { Select(0); });
  ShowEntries();
  StartTask(LoadPowerIcon());
}

Awaiter<> RatingsPanelViewModel::LoadPowerIcon() {
  const auto power = co_await ViewDescriptionManager::GetViewDescription<StatViewDescription>("power");
  const std::string icon = power->Icon.Key;
  ViewDescriptionManager::Release(power);
  _powerIcon = co_await _sprites.LoadAssetAsync(icon);
  _scroll->Refresh();  // shows the icon in each row
}

void RatingsPanelViewModel::HandleInstanceRelease() {
  _scroll.reset();
  _rows.clear();
  _selected = 0;
}

// Only the players who can be seen without scrolling get a row (TakeRow).
void RatingsPanelViewModel::ShowEntries() {
  constexpr float gap = 16;
  const float height = Model().RatingListItem.Value()->Owner().Rectangle()->Size().Y + gap;
  _scroll.emplace(/*buffer=*/1, *Model().Ratings.Value(), std::vector(_entries.size(), height),
                  [this](int) -> IScrollItem& { return TakeRow(); });
}

IScrollItem& RatingsPanelViewModel::TakeRow() {
  const auto free = std::ranges::find_if(_rows, &RatingListItemViewModel::IsFree);
  if (free != _rows.end()) return **free;

  Engine::Object& content = Model().Ratings.Value()->Content()->Owner();
  Engine::Object& view = content.AddChild(Model().RatingListItem.Value()->Owner().Clone());
  return *_rows.emplace_back(std::make_unique<RatingListItemViewModel>(*view.Find<UIBindingBrain>(), *this));
}

// Shows the button that removes this friend only in their row, or in no row if `publicId` is 0.
void RatingsPanelViewModel::Select(std::int64_t publicId) {
  _selected = publicId;
  _scroll->Refresh();
}

Awaiter<> RatingsPanelViewModel::RemoveFriend(std::int64_t publicId) {
  Select(0);  // hides the button that the player has just pressed
  const Framework::Reply reply = co_await _commands.Send<Shared::RemoveUserFromFriendsRequest>(publicId);

  // HasRun is false if the server has refused. The server also refuses if the other player has just ended the
  // friendship themselves. They then leave the list, too.
  const bool isStillFriend = !Replies::HasRun(reply) && _user.ReadOnly().UserFriends.Friends.ContainsKey(publicId);
  if (isStillFriend) co_return;

  // The list is created again, but stays at the position to which the player has scrolled it.
  std::erase_if(_entries, [&](const Entry& entry) { return entry.Info.PublicId == publicId; });
  Engine::Rectangle& content = *Model().Ratings.Value()->Content();
  const Engine::Vector2 scrolled = content.Position();
  ShowEntries();
  content.SetPosition(scrolled);
}

}  // namespace Zendrik::Game
