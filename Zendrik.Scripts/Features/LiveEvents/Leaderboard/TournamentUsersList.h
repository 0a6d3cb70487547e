#pragma once

#include "Zendrik.Scripts/Features/LiveEvents/Leaderboard/TournamentScreenItem.h"

namespace Zendrik::Shared {
struct TournamentData;
}

// The leaderboard of a tournament, as it was when the screen was opened. It has a row for each participant. The
// player's own row is there twice: once in the list, and once as a pinned copy, which stays in sight when the list
// scrolls. The template is "TournamentLeaderboard".
namespace Zendrik::Game {

// What the leaderboard needs from the screen on which it is shown.
struct TournamentListModel : ModelAsset {
  RectTransformReactivePropertyAsset Viewport, Content;
  RectTransformReactivePropertyAsset ViewportTop, ViewportBottom;  // the highest and lowest places for the pinned row
  ScrollRectReactivePropertyAsset ScrollRect;
  BooleanReactivePropertyAsset Preloader;  // true while the rows are being created

  static void DeclareFields(Framework::Fields<TournamentListModel> fields);
};

class TournamentScreenPinnedUsersListController : public Service {
 public:
  TournamentScreenPinnedUsersListController(TournamentListModel& model, Shared::IUser& user,
                                            const Shared::TournamentData& entry);

  // If `isAnimated`, the rows are invisible until AnimateUsersListShow is called.
  Awaiter<> Activate(Ref<Engine::Sprite> scoreIcon, bool isAnimated);
  // The pinned copy of the player's own row appears early, so that the player soon sees their place.
  void AnimateUsersListShow() { ShowNextItem(); }

 private:
  using Row = TournamentScreenItemViewModel;
  static constexpr std::size_t ShowPinnedAfterPanelCount = 6;

  std::vector<Awaiter<>> CreateRows(Ref<Engine::Sprite> scoreIcon, bool isAnimated);
  void ArrangeRows();
  void ChainRowAnimations();
  void UpdatePage();
  void LoadVisibleAvatars();
  void PlacePinnedRow();
  void ShowNextItem();
  bool IsPinnedRowDue(std::size_t index) const;

  TournamentListModel& _model;
  Shared::IUser& _user;
  const Shared::TournamentDescription& _tournament;
  std::vector<TournamentStanding> _standings;
  std::vector<std::unique_ptr<Row>> _userItems;  // from the first place to the last
  std::unique_ptr<Row> _pinnedUserItem;          // null if the player isn't in the leaderboard
  Row* _currentUserItem = nullptr;               // the player's own row in _userItems; null if there is none
  std::size_t _nextShowIndex = 0;                // the row that appears next
  bool _isPinnedShown = false;
  Bindings _bindings;
};

}  // namespace Zendrik::Game
