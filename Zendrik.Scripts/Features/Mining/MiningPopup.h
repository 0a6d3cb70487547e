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

// The mine's window: what waits there and who has sent it, to be claimed, and the skip.
namespace Zendrik::Game {

class AnalyticsModel;
struct AnimatedCounterItemUIComponent;
class AutoRewardSkipTimeRewardController;
class PaySkipTimeAFKViewModel;

struct SentSupply {
  Ref<Engine::Sprite> Icon;
  std::string Name;
  std::int64_t Amount;
};

// A service of the session. While the map is shown, its AFKViewModelController keeps it up to date.
class AutoRewardPopUpNViewModel : public BackButtonViewModel<>,
                                  public IPhysicRaycastLocker,
                                  public IStateActivatePopUpUIHandler<GlobalMapState> {
 public:
  AutoRewardPopUpNViewModel(IUIFeedbackContext& feedback, Shared::IUser& user, IAfkMiningData& mining,
                            AFKPaymentService& offers, PaySkipTimeAFKViewModel& paySkip,
                            AutoRewardSkipTimeRewardController& rewards, AnalyticsModel& analytics);

  Property<std::int64_t> BuilderLevelField, SupplyRewardField, MiningPerMinute;
  Property<std::int64_t> TotalPeriodField, ElapsedPeriodField, SkipPeriodField, CooldownPeriodField;
  Property<bool> CanClaimField, CanSkipField, EnableCooldownLabelField;
  Property<bool> IsActiveCloseBtnField{true};
  // In the tutorial, the first supply comes from the first of the senders.
  Property<bool> IsFirstNpcAnimation{true};
  Property<bool> ShowAtStateActivate;
  Trigger1<SentSupply> CharacterSendSupplyTrigger;
  Trigger ClearRewards;

  // Reads all of its figures anew.
  void Refresh();
  void ClaimReward();
  // With a free skip or a bought one, or else by offering one.
  void TrySkipTime();

  Awaiter<> Activate() override;
  void OnActivateState(CancellationToken token) override;

 private:
  void HandleBackButtonInternal() override;
  void SkipTime();

  Shared::IUser& _user;
  IAfkMiningData& _mining;
  AFKPaymentService& _offers;
  PaySkipTimeAFKViewModel& _paySkip;
  AutoRewardSkipTimeRewardController& _rewards;
  AnalyticsModel& _analytics;
};

// Its clips call CompleteDownAnimation at their end.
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
  Ref<CharacterSendSupplyUIComponent> RewardBlank;
  Ref<Engine::Object> RewardParent;
  Ref<Engine::Text> ElapsedTime, SupplyPerMinute, SkipTimer, Price;
  Ref<AnimatedCounterItemUIComponent> SupplyComponent;
  Ref<Engine::LocalizationParamsManager> MaxTime, LvlLocalizeParams;
  Ref<DataBinding::StateElementBase> ItemsPanel;  // 1 while there is no supply
  Ref<DataBinding::StateElementBase> TimerState;  // 1 while the free skip is used up
  Ref<Engine::Button> Claim, SkipTime, ButtonClose;
  Ref<Engine::Image> Progress;
  Ref<Engine::Animation> ShowAnimation;
  float ShowAtStartDelay = 0;  // seconds, where it opens with the map

  static void DeclareFields(Framework::Fields<AutoRewardPopUpUIComponent> fields);
};

class AutorewardPopUpView : public ActivationView<AutoRewardPopUpNViewModel, AutoRewardPopUpUIComponent> {
 public:
  static constexpr std::size_t MaxItemsInCache = 10;

  using ActivationView::ActivationView;

 private:
  void BindViewModel() override;
  void UnbindViewModel() override { _whileShown.Stop(); }
  void Activate() override;
  void Deactivate() override;

  Awaiter<> PlayShow(float delay);
  void OnSupplyChanged();
  void ShowSupply(std::int64_t supply);
  void OnSupplySent(const SentSupply& sent);
  void SlideInNext();
  CharacterSendSupplyUIComponent& PlacePanel(const SentSupply& sent);
  void RemovePanels();

  std::deque<Ref<CharacterSendSupplyUIComponent>> _panels;  // the oldest first
  std::deque<SentSupply> _waiting;
  bool _isSliding = false;
  std::int64_t _shownSupply = 0;
  Framework::Tasks _count, _whileShown;
};

struct AutoRewardPopUpFactory
    : ViewFactory<AutoRewardPopUpUIComponent, AutoRewardPopUpNViewModel, AutorewardPopUpView> {};

}  // namespace Zendrik::Game
