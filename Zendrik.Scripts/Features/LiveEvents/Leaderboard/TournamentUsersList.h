#pragma once

#include "Zendrik.Scripts/Features/LiveEvents/Leaderboard/TournamentScreenItem.h"

namespace Zendrik::Shared {
struct TournamentData;
}

// The leaderboard of one showing: a row for each participant, as they stood when it was made, and a copy of the
// player's own that never scrolls out of sight. Its template is "TournamentLeaderboard".
namespace Zendrik::Game {

// What a screen's model has for it.
struct TournamentListModel : ModelAsset {
  RectTransformReactivePropertyAsset Viewport, Content;
  RectTransformReactivePropertyAsset ViewportTop, ViewportBottom;  // between which the pinned row stays
  ScrollRectReactivePropertyAsset ScrollRect;
  BooleanReactivePropertyAsset Preloader;  // while the rows are being made

  static void DeclareFields(Framework::Fields<TournamentListModel> fields);
};

class TournamentScreenPinnedUsersListController : public Service {
 public:
  TournamentScreenPinnedUsersListController(TournamentListModel& model, Shared::IUser& user,
                                            const Shared::TournamentData& entry);

  // Rows that are to be animated stay unseen until then.
  Awaiter<> Activate(Ref<Engine::Sprite> scoreIcon, bool isAnimated);
  // One after the other. The pinned row comes with the player's among the first five, and else comes with the
  // seventh, or the last.
  void AnimateUsersListShow() { ShowNextItem(); }

 private:
  using Row = TournamentScreenItemViewModel;
  static constexpr std::size_t ShowPinnedAfterPanelCount = 6;

  void UpdatePage();
  void ShowNextItem();

  TournamentListModel& _model;
  Shared::IUser& _user;
  const Shared::TournamentDescription& _tournament;
  std::vector<TournamentStanding> _standings;
  std::vector<std::unique_ptr<Row>> _userItems;
  std::unique_ptr<Row> _pinnedUserItem;
  Row* _currentUserItem = nullptr;
  std::size_t _nextShowIndex = 0;
  bool _isPinnedShown = false;
  Bindings _bindings;
};

}  // namespace Zendrik::Game
