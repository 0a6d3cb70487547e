#pragma once

#include <deque>

#include "Zendrik.Scripts/Features/Mining/AfkMiningData.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Cameras/RaycastLockers.h"

namespace Engine {
class Animation;
class LocalizationParamsManager;
}  // namespace Engine
namespace DataBinding {
class StateElementBase;
}

// The popup of the mine. It shows the supplies that the player can claim, and who has sent them. With a skip, the
// player gets the supplies of several hours at once.
namespace Zendrik::Game {

class AnalyticsModel;
struct AnimatedCounterItemUIComponent;
class AutoRewardSkipTimeRewardController;
class PaySkipTimeAFKViewModel;

// Supplies that one of the people in the base has sent.
struct SentSupply {
  Ref<Engine::Sprite> Icon;
  std::string Name;
  std::int64_t Amount;
};

// While the player is on the map, AFKViewModelController calls Refresh in each frame.
class AutoRewardPopUpNViewModel : public BackButtonViewModel<>,
                                  public IPhysicRaycastLocker,
                                  public IStateActivatePopUpUIHandler<GlobalMapState> {
 public:
  AutoRewardPopUpNViewModel(IUIFeedbackContext& feedback, Shared::IUser& user, IAfkMiningData& mining,
                            AFKPaymentService& offers, PaySkipTimeAFKViewModel& paySkip,
                            AutoRewardSkipTimeRewardController& rewards, AnalyticsModel& analytics);

  Property<std::int64_t> BuilderLevelField;  // the mine's level
  Property<std::int64_t> SupplyRewardField;  // the supplies that the player can claim
  Property<std::int64_t> MiningPerMinute;
  // Four periods, in milliseconds: how long the mine takes until it is full, how long it has worked, how many hours'
  // supplies the player gets by a skip, and how long it takes until the next free skip.
  Property<std::int64_t> TotalPeriodField, ElapsedPeriodField, SkipPeriodField, CooldownPeriodField;
  Property<bool> CanClaimField, CanSkipField;
  Property<bool> EnableCooldownLabelField;  // the free skip has been used, so the popup tells when the next one comes
  Property<bool> IsActiveCloseBtnField{true};
  // Only matters if the tutorial shows the mine: true until the first supplies have come.
  Property<bool> IsFirstNpcAnimation{true};
  Property<bool> ShowAtStateActivate;  // if true, the popup opens as soon as the player enters the map
  Trigger1<SentSupply> CharacterSendSupplyTrigger;
  Trigger ClearRewards;  // removes the list of who has sent supplies

  // Reads all numbers from the player's state.
  void Refresh();
  // Gives the player the supplies, and closes the popup.
  void ClaimReward();
  // Gives the player at once what the mine produces in several hours, if they have a free or a bought skip. Otherwise,
  // offers to buy one.
  void TrySkipTime();

  Awaiter<> Activate() override;
  void OnActivateState(CancellationToken token) override;

 private:
  void HandleBackButtonInternal() override;
  void RefreshButtons();
  void SkipTime();

  Shared::IUser& _user;
  IAfkMiningData& _mining;
  AFKPaymentService& _offers;
  PaySkipTimeAFKViewModel& _paySkip;
  AutoRewardSkipTimeRewardController& _rewards;
  AnalyticsModel& _analytics;
};

// A row in the list of people who have sent supplies. It has an animation for sliding in, and one for moving down when
// another row slides in above. Both animations call CompleteDownAnimation when they end.
struct CharacterSendSupplyUIComponent : ViewComponent {
  Ref<Engine::Animation> Animation;
  Ref<Engine::Image> NPCIcon;
  Ref<Engine::Text> AmountText, NPCNameText;

  Engine::Signal<> CompleteShowAnimationEvent;
  void CompleteDownAnimation() { CompleteShowAnimationEvent.Raise(); }

  static void DeclareFields(Framework::Fields<CharacterSendSupplyUIComponent> fields);
  static void DeclareMethods(Engine::Methods<CharacterSendSupplyUIComponent> methods);
};

struct AutoRewardPopUpUIComponent : ViewComponent {
  Ref<CharacterSendSupplyUIComponent> RewardBlank;  // the rows are copies of this one
  Ref<Engine::Object> RewardParent;                 // the list of rows
  Ref<Engine::Text> ElapsedTime, SupplyPerMinute, SkipTimer, Price;
  Ref<AnimatedCounterItemUIComponent> SupplyComponent;
  Ref<Engine::LocalizationParamsManager> MaxTime, LvlLocalizeParams;
  Ref<DataBinding::StateElementBase> ItemsPanel;  // 1 if there are no supplies to claim
  Ref<DataBinding::StateElementBase> TimerState;  // 1 if the free skip has been used
  Ref<Engine::Button> Claim, SkipTime, ButtonClose;
  Ref<Engine::Image> Progress;
  Ref<Engine::Animation> ShowAnimation;
  float ShowAtStartDelay = 0;  // if the popup opens together with the map, it waits this many seconds first

  static void DeclareFields(Framework::Fields<AutoRewardPopUpUIComponent> fields);
};

// Rows for new supplies slide in at the top of the popup's list.
class AutorewardPopUpView : public ActivationView<AutoRewardPopUpNViewModel, AutoRewardPopUpUIComponent> {
 public:
  static constexpr std::size_t MaxItemsInCache = 10;  // a new row replaces the oldest one if there are this many

  using ActivationView::ActivationView;

 private:
  void BindViewModel() override;
  void UnbindViewModel() override { _whileShown.Stop(); }
  void Activate() override;
  void Deactivate() override;

  void FollowLabels();
  void FollowButtonStates();
  Awaiter<> PlayShow(float delay);
  void OnSupplyChanged();
  void CountSupply();
  void ShowSupply(std::int64_t supply);
  void OnSupplySent(const SentSupply& sent);
  void SlideInNext();
  Ref<CharacterSendSupplyUIComponent> MakeSenderRow();
  CharacterSendSupplyUIComponent& AddSenderRow(const SentSupply& sent);
  void RemoveSenderRows();

  std::deque<Ref<CharacterSendSupplyUIComponent>> _senderRows;  // the oldest first
  std::deque<SentSupply> _waiting;  // those for whom no row has been added yet, because another row is still sliding in
  bool _isSliding = false;          // a new row is sliding into the list
  std::int64_t _shownSupply = 0;    // the amount on the screen, which counts up to the real one
  Framework::Tasks _count, _whileShown;
};

struct AutoRewardPopUpFactory
    : ViewFactory<AutoRewardPopUpUIComponent, AutoRewardPopUpNViewModel, AutorewardPopUpView> {};

}  // namespace Zendrik::Game
