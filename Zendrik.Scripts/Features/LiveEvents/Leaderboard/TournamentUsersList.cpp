#include "Zendrik.Scripts/Features/LiveEvents/Leaderboard/TournamentUsersList.h"

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/ScrollView.h"
#include "Orvane.Framework/Promises/Together.h"
#include "Orvane.Local.Shared/Tournaments/TournamentData.h"
#include "Orvane.Local.Shared/Tournaments/TournamentDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Game {
namespace {

using UsersList = TournamentScreenPinnedUsersListController;

// Rows load their avatars from so many units outside the viewport.
constexpr float AvatarMargin = 50;

}  // namespace

void TournamentListModel::DeclareFields(Framework::Fields<TournamentListModel> fields) {
  using Self = TournamentListModel;
  Members<&Self::Viewport, &Self::Content, &Self::ViewportTop, &Self::ViewportBottom, &Self::ScrollRect,
          &Self::Preloader>()(fields);
}

UsersList::TournamentScreenPinnedUsersListController(TournamentListModel& model, Shared::IUser& user,
                                                     const Shared::TournamentData& entry)
    : _model(model), _user(user), _tournament(*entry.Description.Value()) {
  for (const Shared::UserTournamentData& participant : entry.Users) {
    const Shared::UserInfoData& card = participant.UserInfo;
    _standings.push_back({card.PublicId.Value(), card.Name.Value().value_or(""), card.Avatar.Value().value_or(""),
                          participant.Points.Value(), static_cast<int>(_standings.size()) + 1});
  }
}

Awaiter<> UsersList::Activate(Ref<Engine::Sprite> scoreIcon, bool isAnimated) {
  _model.Preloader.SetValue(true);
  std::vector<Awaiter<>> setups;
  const auto setUp = [&](Row& row, const TournamentStanding& standing, bool isPinned) {
    setups.push_back([](Row& row, Awaiter<> setup, bool waits) -> Awaiter<> {
      co_await setup;
      if (waits) row.AwaitShowAnimation();
    }(row, row.Setup(_tournament, standing, scoreIcon, isPinned), isAnimated));
  };
  for (const TournamentStanding& standing : _standings) {
    Row& row = *_userItems.emplace_back(std::make_unique<Row>(_model.Content, _user));
    setUp(row, standing, false);
    if (standing.PublicId != _user.PublicId().Value()) continue;
    _currentUserItem = &row;
    _pinnedUserItem = std::make_unique<Row>(_model.Viewport, _user);
    setUp(*_pinnedUserItem, standing, true);
  }
  co_await Framework::AllOf(std::move(setups));
  _model.Preloader.SetValue(false);
  if (!std::ranges::all_of(_userItems, &Row::HasTemplateInstance)) co_return;

  for (std::size_t i = 0; i < _userItems.size(); ++i) {
    _userItems[i]->TemplateInstance()->SetSiblingIndex(i);
    _bindings.Keep(_userItems[i]->Model().AppearNextEvent.Listen(On<&UsersList::ShowNextItem>(this)));
  }
  if (_pinnedUserItem) _pinnedUserItem->LoadAvatar();
  Engine::ScrollView& scroll = *_model.ScrollRect.Value();
  scroll.SetNormalizedPosition({0, 1});
  _bindings.Listen(scroll.Changed, [this](Engine::Vector2) { UpdatePage(); });
  co_await Engine::NextFrame();
  UpdatePage();
}

void UsersList::UpdatePage() {
  const Engine::Rectangle& viewport = *_model.Viewport.Value();
  for (const auto& row : _userItems) {
    const Engine::Rect area = row->TemplateInstance()->Rectangle()->ScreenArea();
    if (viewport.ScreenToLocal(area.Min).Y <= viewport.Area().Max.Y + AvatarMargin &&
        viewport.ScreenToLocal(area.Max).Y >= viewport.Area().Min.Y - AvatarMargin) {
      row->LoadAvatar();
    }
  }
  if (!_pinnedUserItem) return;
  const Engine::Vector3 upper = _model.ViewportTop.Value()->Owner().Position();
  const Engine::Vector3 lower = _model.ViewportBottom.Value()->Owner().Position();
  const Engine::Vector3 own = _currentUserItem->TemplateInstance()->Position();
  _pinnedUserItem->TemplateInstance()->SetPosition(upper.Y < own.Y ? upper : lower.Y > own.Y ? lower : own);
}

void UsersList::ShowNextItem() {
  if (_nextShowIndex >= _userItems.size()) return;
  const std::size_t index = _nextShowIndex++;
  Row& row = *_userItems[index];
  row.PlayShowAnimation();
  const bool isPinnedDue = (&row == _currentUserItem && row.Standing().Place <= 5) ||
                           index >= ShowPinnedAfterPanelCount || _nextShowIndex == _userItems.size();
  if (_pinnedUserItem && isPinnedDue && !std::exchange(_isPinnedShown, true)) _pinnedUserItem->PlayShowAnimation();
}

}  // namespace Zendrik::Game
