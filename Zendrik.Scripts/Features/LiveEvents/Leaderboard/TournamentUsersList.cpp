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

Awaiter<> FinishSetup(Awaiter<> setup, TournamentScreenItemViewModel& row, bool isAnimated) {
  co_await setup;
  if (isAnimated) row.AwaitShowAnimation();
}

}  // namespace

void TournamentListModel::DeclareFields(Framework::Fields<TournamentListModel> fields) {
  using Self = TournamentListModel;
  Members<&Self::Viewport, &Self::Content, &Self::ViewportTop, &Self::ViewportBottom, &Self::ScrollRect,
          &Self::Preloader>()(fields);
}

TournamentScreenPinnedUsersListController::TournamentScreenPinnedUsersListController(
    TournamentListModel& model, Shared::IUser& user, const Shared::TournamentData& entry)
    : _model(model), _user(user), _tournament(*entry.Description.Value()) {
  // Copy the participants, because the server may change them at any time. The server lists them by their points, so
  // the first one has the first place.
  for (const Shared::UserTournamentData& participant : entry.Users) {
    const Shared::UserInfoData& info = participant.UserInfo;
    _standings.push_back({.PublicId = info.PublicId.Value(),
                          .Name = info.Name.Value().value_or(""),
                          .Avatar = info.Avatar.Value().value_or(""),
                          .Points = participant.Points.Value(),
                          .Place = static_cast<int>(_standings.size()) + 1});
  }
}

Awaiter<> UsersList::Activate(Ref<Engine::Sprite> scoreIcon, bool isAnimated) {
  _model.Preloader.SetValue(true);  // shows that something is loading
  co_await Framework::AllOf(CreateRows(scoreIcon, isAnimated));
  _model.Preloader.SetValue(false);
  const bool areAllThere = std::ranges::all_of(_userItems, &Row::HasTemplateInstance);
  if (!areAllThere) co_return;  // the screen was closed meanwhile, or a row couldn't be loaded

  ArrangeRows();
  ChainRowAnimations();
  // The pinned row always stays in sight. The other rows load their avatars when they come into view.
  if (_pinnedUserItem) _pinnedUserItem->LoadAvatar();

  // UpdatePage loads the avatars of the rows that are in view. So first wait for the next frame, in which the rows have
  // moved to their places.
  Engine::ScrollView& scroll = *_model.ScrollRect.Value();
  scroll.SetNormalizedPosition({0, 1});  // the first row
  _bindings.Listen(scroll.Changed, [this](Engine::Vector2) { UpdatePage(); });
  co_await Engine::NextFrame();
  UpdatePage();
}

// The pinned copy of the player's own row stays in sight when the list scrolls.
std::vector<Awaiter<>> UsersList::CreateRows(Ref<Engine::Sprite> scoreIcon, bool isAnimated) {
  std::vector<Awaiter<>> setups;
  const auto setUp = [&](Row& row, const TournamentStanding& standing, bool isPinned) {
    setups.push_back(FinishSetup(row.Setup(_tournament, standing, scoreIcon, isPinned), row, isAnimated));
  };
  for (const TournamentStanding& standing : _standings) {
    Row& row = *_userItems.emplace_back(std::make_unique<Row>(_model.Content, _user));
    setUp(row, standing, /*isPinned=*/false);
    const bool isPlayer = standing.PublicId == _user.PublicId().Value();
    if (!isPlayer) continue;
    _currentUserItem = &row;
    _pinnedUserItem = std::make_unique<Row>(_model.Viewport, _user);
    setUp(*_pinnedUserItem, standing, /*isPinned=*/true);
  }
  return setups;
}

// The rows may have been loaded in any order.
void UsersList::ArrangeRows() {
  for (std::size_t i = 0; i < _userItems.size(); ++i) _userItems[i]->TemplateInstance()->SetSiblingIndex(i);
}

// In the middle of its clip, a row raises AppearNextEvent, and the next row appears.
void UsersList::ChainRowAnimations() {
  for (const auto& row : _userItems) {
    _bindings.Keep(row->Model().AppearNextEvent.Listen(On<&UsersList::ShowNextItem>(this)));
  }
}

// Called when the leaderboard has been created, and whenever the player scrolls it.
void UsersList::UpdatePage() {
  LoadVisibleAvatars();
  PlacePinnedRow();
}

void UsersList::LoadVisibleAvatars() {
  // A row loads its avatar a little before it comes into view. Y grows upwards.
  constexpr float margin = 50;
  const Engine::Rectangle& viewport = *_model.Viewport.Value();
  const float top = viewport.Area().Max.Y + margin;
  const float bottom = viewport.Area().Min.Y - margin;
  for (const auto& row : _userItems) {
    const Engine::Rect area = row->TemplateInstance()->Rectangle()->ScreenArea();
    const float rowTop = viewport.ScreenToLocal(area.Max).Y;
    const float rowBottom = viewport.ScreenToLocal(area.Min).Y;
    if (rowBottom <= top && rowTop >= bottom) row->LoadAvatar();
  }
}

void UsersList::PlacePinnedRow() {
  if (!_pinnedUserItem) return;  // the player isn't in the leaderboard

  // The pinned copy covers the player's own row. If that row is scrolled out of view, the copy stays at the edge.
  const Engine::Vector3 highest = _model.ViewportTop.Value()->Owner().Position();
  const Engine::Vector3 lowest = _model.ViewportBottom.Value()->Owner().Position();
  Engine::Vector3 position = _currentUserItem->TemplateInstance()->Position();
  if (position.Y > highest.Y) {  // Y grows upwards
    position = highest;
  } else if (position.Y < lowest.Y) {
    position = lowest;
  }
  _pinnedUserItem->TemplateInstance()->SetPosition(position);
}

// Lets the next row of the leaderboard appear. Called once for the first row, and then by each row when the row below
// it should appear.
void UsersList::ShowNextItem() {
  if (_nextShowIndex >= _userItems.size()) return;
  const std::size_t index = _nextShowIndex;
  ++_nextShowIndex;
  _userItems[index]->PlayShowAnimation();

  // The pinned row is a copy of the player's own row, and stays in view when the player scrolls. It appears together
  // with one of the other rows: IsPinnedRowDue chooses which.
  if (!_pinnedUserItem || _isPinnedShown || !IsPinnedRowDue(index)) return;
  _isPinnedShown = true;
  _pinnedUserItem->PlayShowAnimation();
}

// Returns whether the pinned copy of the player's own row should appear now, together with the row at this index.
bool UsersList::IsPinnedRowDue(std::size_t index) const {
  const Row& row = *_userItems[index];
  const bool isOwnRowNearTop = &row == _currentUserItem && row.Standing().Place <= 5;
  const bool isLastRow = index + 1 == _userItems.size();
  return isOwnRowNearTop || isLastRow || index >= ShowPinnedAfterPanelCount;
}

}  // namespace Zendrik::Game
