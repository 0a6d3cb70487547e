/*
 * Declares the friends screen, which shows one of three tabs at a time. Show and ShowForce store
 * the tab to begin with, and HandleInstanceCreation opens it once the view exists; if there is a
 * view already, ShowForce switches the tab at once. ShowTab releases the views of all panels
 * before it shows the chosen one.
 */
#pragma once

#include "Zendrik.Scripts/Features/Friends/AddFriendsPanel.h"
#include "Zendrik.Scripts/Features/Friends/RatingsPanel.h"
#include "Zendrik.Scripts/Features/Friends/Timeline/TimelinePanel.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

namespace Zendrik::Game {

class UICommander;

// The values serve as indices into _panels and are written to StateIndex, so Ratings, for example,
// is 2 in both. Keep the order the same as in _panels.
enum class TabState { AddFriends, ActionTimeline, Ratings };

struct FriendsScreenModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, HasTimelineNotifier, HasRatingNotifier;
  RectTransformReactivePropertyAsset PanelsContent;
  Int32ReactivePropertyAsset StateIndex;
  VoidCommandAsset OpenAddFriendsTab, OpenTimelineTab, OpenRatingsTab, Close;

  using Self = FriendsScreenModel;
  static constexpr Members<&Self::IsActive, &Self::HasTimelineNotifier, &Self::HasRatingNotifier, &Self::PanelsContent,
                           &Self::StateIndex, &Self::OpenAddFriendsTab, &Self::OpenTimelineTab, &Self::OpenRatingsTab,
                           &Self::Close>
      DeclareFields;
};

// Only the open tab has a view, which is created again each time that the player opens the tab.
class FriendsScreenViewModel : public BlurSingletonViewModel<FriendsScreenModel> {
 public:
  FriendsScreenViewModel(BlurController& blur, CommandManagerModel& commands, Shared::IUser& user,
                         UICommander& commander, FriendsReferalPopUpFacade& referral, FacebookSocialFacade& social,
                         TimelinePanelMails& mails);

  void Show(Completion completion = {}) override { ShowForce(std::move(completion), TabState::AddFriends); }
  // Opens the screen at this tab.
  void ShowForce(Completion completion, TabState tab);

 private:
  bool ReleaseInstanceOnHide() const override { return true; }
  void HandleInstanceCreation() override;
  void HandleInstanceRelease() override;
  void ShowTab(TabState tab);
  // Tells the server and also sets Viewed on the local friends, without waiting for the reply.
  void ViewFriends();

  CommandManagerModel& _commands;
  Shared::IUser& _user;
  UICommander& _uiCommander;
  TimelinePanelMails& _mails;
  AddFriendsPanelViewModel _addFriendsPanelViewModel;
  TimelinePanelViewModel _timelinePanelViewModel;
  RatingsPanelViewModel _ratingsPanelViewModel;
  // These pointers lead to the panels inside this object, so a copy of it would still point to the
  // panels of the first one.
  const std::array<BindingViewModel*, 3> _panels{&_addFriendsPanelViewModel, &_timelinePanelViewModel,
                                                 &_ratingsPanelViewModel};
  TabState _firstTab = TabState::AddFriends;  // the tab that is shown first
};

}  // namespace Zendrik::Game
