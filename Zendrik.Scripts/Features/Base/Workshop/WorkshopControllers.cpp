// The way into the workshop, the work there, and the way back.

#include "Orvane.DataBinding/Pointer/PointerHandlers.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/WeaponQueries.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Base/States/NextBuilderDescriptionContext.h"
#include "Zendrik.Scripts/Features/Base/States/StoryScenarioState.h"
#include "Zendrik.Scripts/Features/Base/Workshop/EquipState.h"
#include "Zendrik.Scripts/Features/Base/Workshop/WeaponScreen.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/UniversalRewardsHelper.h"
#include "Zendrik.Scripts/Features/Store/Promotions/ShowPromotionUtility.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyCongratulationsPopup.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

// Takes the player from the base to the workshop when a new weapon can be made, and the base has shown everything.
class EquipCraftingSwitchController final : public IStateActivatable<BuilderState>,
                                            public IStateTickable<BuilderState> {
 public:
  EquipCraftingSwitchController(BuilderSceneProvider& scene, ZendrikStateMachine& machine, PopupManager& popups,
                                Shared::IUser& user)
      : _scene(scene), _machine(machine), _popups(popups), _user(user) {}

  // The observers tell when something changes that the player needs for their next weapon. StateTick then checks
  // whether the weapon can be made, and if so, takes the player to the workshop.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    _isDirty = true;  // the player may come from the workshop, and be able to make another weapon already
    _observers = Shared::GetEquipDataObservers(_user);
    for (const auto& observer : _observers) {
      observer->Activate();
      _changes.Listen(observer->OnValueChanged, [this](bool, bool) { _isDirty = true; });
    }
    co_return;
  }
  // To save time, looks for a weapon only when something has changed that the player needs for one (_isDirty).
  void StateTick() override {
    if (!_isDirty || TransitionToEquipIsLocked()) return;
    _isDirty = false;
    if (Shared::TryGetEquipData(_user)) Forget(_machine.SwitchToEquip());
  }
  void StateDeactivate() override {
    _changes.ClearBindings();
    _observers.clear();
  }

 private:
  // Returns whether the player can't go to the workshop ("Equip") now, because the base is still showing something.
  bool TransitionToEquipIsLocked() const {
    const BuilderSceneRoot* const root = _scene.Root();
    if (!root) return true;  // the base isn't loaded

    const bool isBasePlaying = root->Animations->NeedWait() || root->WaitRewardProcess.IsWaitProcess();
    if (isBasePlaying) return true;

    // The camera may also be about to begin a move (DirectiveMove).
    const CameraSystemControllerMono& camera = *root->CameraSystem;
    const bool isCameraMoving = camera.IsCurrentProcess() || camera.MovementCameraData.DirectiveMove ||
                                root->CameraStateMachine->IsCurrentProcess();
    if (isCameraMoving) return true;

    return _popups.IsExecutingPopups() || _popups.HasAwaitingPopups({PopupTriggerEvent::AnyBuilder});
  }

  BuilderSceneProvider& _scene;
  ZendrikStateMachine& _machine;
  PopupManager& _popups;
  Shared::IUser& _user;
  std::vector<std::unique_ptr<Shared::StateObserver>> _observers;
  Bindings _changes;
  bool _isDirty = false;  // what the player needs for a weapon has changed
};

// Loads the model of the weapon that can be made next, so that it lies on the bench already when the player enters the
// workshop. This also happens while the player is elsewhere in the game.
class EquipWeaponPreloadController final : public IScopeTickable<SessionInstaller>,
                                           public IStateActivatable<EquipState> {
 public:
  EquipWeaponPreloadController(Shared::IUser& user, EquipSceneProvider& scene) : _user(user), _scene(scene) {}

  // The weapon on the bench must not be replaced while the player is in the workshop.
  void ScopeTick() override {
    if (!_isInWorkshop) Preload();
  }
  Awaiter<> StateActivateAsync(CancellationToken) override {
    Preload();
    _isInWorkshop = true;
    co_return;
  }
  void StateDeactivate() override {
    _isInWorkshop = false;
    WeaponSceneRoot* const root = _scene.Root();
    const bool isWeaponFinished = root && root->CurrentWeapon() && root->CurrentWeapon()->IsFinalGrade();
    if (isWeaponFinished) root->ClearCurrentWeapon();
  }

 private:
  // Begins to load the weapon that the player can make now, unless it is on the bench already.
  void Preload() {
    WeaponSceneRoot* const root = _scene.Root();
    if (!root) return;
    Shared::BuildingData* const weapon = Shared::TryGetEquipData(_user);
    if (weapon && weapon != root->CurrentWeapon()) root->PreloadNewWeapon(*weapon);
  }

  Shared::IUser& _user;
  EquipSceneProvider& _scene;
  bool _isInWorkshop = false;
};

// Lets the player upgrade the weapon in the workshop, and leads back to the base when the weapon is finished.
class WeaponScreenController final : public IStateActivatable<EquipState>, public IStateTickable<EquipState>, Bindings {
 public:
  WeaponScreenController(Shared::IUser& user, EquipSceneProvider& scene, WeaponScreenUIPresenter& screen,
                         ZendrikStateMachine& machine, NextBuilderDescriptionContext& context, ClientData& clientData,
                         ScenariosService& scenarios, AudioManager& audio, ShowPromotionUtility& promotion,
                         TrophyCongratulationsPopupUIPresenter& trophyPopup, PopupManager& popups,
                         IUIFeedbackContext& feedback)
      : _user(user),
        _scene(scene),
        _screen(screen),
        _machine(machine),
        _context(context),
        _clientData(clientData),
        _audio(audio),
        _promotion(promotion),
        _trophyPopup(trophyPopup),
        _popups(popups),
        _feedback(feedback),
        _hold(screen.View()->FingerClipSetting, scenarios) {}

  // The weapon lies on the bench already, because EquipWeaponPreloadController has put it there. In the code, a weapon
  // is a building, because the player builds it part by part, as they build a base.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    WeaponSceneRoot& root = *_scene.Root();
    _weapon = root.CurrentWeapon();
    ListenToUpgradeButton(*_screen.View()->UpgradeButton);

    Listen(_screen.ViewIsShowed().Changed, [this](bool, bool isShown) {
      if (!isShown) _machine.ExitEquipScene();
    });
    Listen(root.OnPlayFinalSoundEvent, [this] {
      const WeaponAudioDescription* const sounds = _scene.Root()->WeaponAudio();
      if (sounds) _audio.Play(AudioGroupType::Weapons, sounds->CraftCompleteSound);
    });
    if (!_weapon) co_return;  // there is nothing to make, and StateTick leads back at once

    _screen.InitPresenters(*root.BuilderDescription);              // shows how many parts of all weapons are made
    Listen(root.OnGradeChanged, [this] { OnBuildingChanged(); });  // after each new part of the weapon
    OnBuildingChanged();
  }

  void StateTick() override {
    const bool isWorkLeft = _weapon && !_weapon->IsFinalGrade();
    if (isWorkLeft) return;

    // Wait while the screen shows that the weapon is finished, and while a popup tells that a power goal has been
    // reached.
    if (_screen.IsCurrentProcess() || _trophyPopup.IsCurrentProcess()) return;
    if (_popups.IsExecutingPopups() || _popups.HasAwaitingPopups({PopupTriggerEvent::EquipIdle})) return;
    _machine.FinishEquipScene();  // leads the player back to the base
  }

  void StateDeactivate() override {
    ClearBindings();
    _hold.Stop();
    _feedback.GlobalCurrencyFlag.RemoveFlag(_freezesCounters);
  }

 private:
  // A click makes one part of the weapon. If the player keeps the button pressed, _hold makes one part after the other.
  void ListenToUpgradeButton(DataBinding::EventSystemClickHandlerComponent& button) {
    Listen(button.PointerClick, [this](auto&) {
      // When the player lifts the finger after a long press, this counts as a click too. Ignore this click.
      const bool isEndOfHold = _hold.HasRepeated();
      if (!isEndOfHold) OnUpgradeClick();
    });
    Listen(button.Pressed, [this](auto&) { _hold.StartHold(); });
    Listen(button.PointerUp, [this](auto&) { _hold.Stop(); });
    Listen(_hold.FireTrigger, [this] { OnUpgradeClick(); });
  }

  void OnBuildingChanged() {
    const BuildingView* const look =
        _scene.Root()->BuilderViewDescription->BuildingViews.TryGetView(_weapon->Description.Id());
    if (look) _screen.FillView(*_weapon, *look);
    if (_weapon->IsFinalGrade()) OnWeaponFinished();
  }

  void OnWeaponFinished() {
    _hold.Stop();  // the player may still be pressing the upgrade button

    // If this has also finished a stage, the base will show the reward (KeepStageReward). So the counters at the top of
    // the screen stand still until StateDeactivate lets them go on.
    _feedback.GlobalCurrencyFlag.AddUniqueFlag(_freezesCounters);

    // StateTick soon leads the player back to the base that they are building. Tell this base that they come from here:
    // usually, they have finished a stage of it before, which is celebrated only now.
    _context.SetWeaponContext(Shared::GetCurrentBuilder(_user).Description);
  }

  void OnUpgradeClick() {
    if (!_weapon || _weapon->IsFinalGrade()) return;
    Shared::IMakeResult result = _user.Metadata().Actions.Get(_weapon->Grade().UpgradeAction).Make(_user);
    if (result.IsLeft()) return OfferSupplies(result.AsLeft().CheckPrice);

    const WeaponAudioDescription* const sounds = _scene.Root()->WeaponAudio();
    if (sounds) _audio.Play(AudioGroupType::UI, (*sounds)[_weapon->GradeIndex.Value()]);

    // If the configuration lets this upgrade finish a stage of the base, the base shows the reward for the stage later.
    KeepStageReward(result.AsRight().AwardResult);
  }

  void OfferSupplies(const Shared::PriceResult& missing) {
    const bool isOfferOpen = _promotion.TryShowPromotion(missing);
    if (isOfferOpen) _hold.Stop();
  }

  void KeepStageReward(Shared::AwardResult& award) {
    // Of all upgrades, only those that finish a stage raise the level of the mine.
    const bool isStageFinished = UniversalRewardsHelper::HaveAfkLevelUpRewardCounter(*award);
    if (isStageFinished) _clientData.RewardToShowInBuilder.SetAward(std::move(award));
  }

  Shared::IUser& _user;
  EquipSceneProvider& _scene;
  WeaponScreenUIPresenter& _screen;
  ZendrikStateMachine& _machine;
  NextBuilderDescriptionContext& _context;
  ClientData& _clientData;
  AudioManager& _audio;
  ShowPromotionUtility& _promotion;
  TrophyCongratulationsPopupUIPresenter& _trophyPopup;
  PopupManager& _popups;
  IUIFeedbackContext& _feedback;
  Shared::ConstFlag _freezesCounters{true};  // keeps the counters still when the weapon is finished
  FingerClipHelper _hold;                    // repeats the upgrade while the player keeps the button pressed
  Shared::BuildingData* _weapon = nullptr;
};

// Plays the animations that the workshop has queued. While one is playing, popups wait, and the buttons at the top of
// the screen are locked.
class EquipAnimationsController final : public IStateActivatable<EquipState>, public IStateTickable<EquipState> {
 public:
  EquipAnimationsController(Shared::IUser& user, EquipSceneProvider& scene, ScenariosService& scenarios,
                            IStoryScenarioActiveStateProvider& stories, WeaponScreenUIPresenter& screen,
                            TrophyCongratulationsPopupUIPresenter& trophyPopup, UICommander& commander,
                            PopupManager& popups)
      : _user(user),
        _scene(scene),
        _scenarios(scenarios),
        _stories(stories),
        _screen(screen),
        _trophyPopup(trophyPopup),
        _commander(commander),
        _popups(popups) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    _isFree.SetValue(!EquipIsBlocked());
    if (IsTutorialComplete(_user)) _commander.AddInteractableFlagToPathUIButtons(_isFree, ButtonGroup::PathTopPanel);
    co_return;
  }
  void StateTick() override {
    SequenceScenario& animations = *_scene.Root()->Animations;
    animations.EvaluateTick();
    _isFree.SetValue(!EquipIsBlocked());  // locks or unlocks the buttons at the top of the screen

    // Popups for the workshop ("Equip") wait until nothing else happens there.
    if (animations.NeedWait() || _scenarios.NeedWait()) return;
    if (_popups.IsDue(PopupTriggerEvent::EquipIdle)) Forget(_popups.TryExecute(PopupTriggerEvent::EquipIdle));
  }
  void StateDeactivate() override {
    if (WeaponSceneRoot* const root = _scene.Root()) root->Animations->ForceDestroy();
    _commander.RemoveInteractableFlagFromPathUIButtons(_isFree, ButtonGroup::PathTopPanel);
  }

 private:
  // Returns whether the workshop or a story is showing something that nobody should interrupt.
  bool EquipIsBlocked() const {
    const WeaponSceneRoot& root = *_scene.Root();
    const bool isScenePlaying = root.Animations->NeedWait() || root.IsCutSceneActive;
    if (isScenePlaying) return true;
    const bool isStoryPlaying = _scenarios.NeedWait() || _stories.HoldsBase();
    if (isStoryPlaying) return true;

    const bool isPowerGoalShown = _trophyPopup.IsCurrentProcess();  // a popup tells that the player has reached a goal
    const bool isFinishShown = _screen.IsCurrentProcess();          // the screen shows that the weapon is finished
    return isPowerGoalShown || isFinishShown;
  }

  Shared::IUser& _user;
  EquipSceneProvider& _scene;
  ScenariosService& _scenarios;
  IStoryScenarioActiveStateProvider& _stories;
  WeaponScreenUIPresenter& _screen;
  TrophyCongratulationsPopupUIPresenter& _trophyPopup;
  UICommander& _commander;
  PopupManager& _popups;
  Shared::SetFlag _isFree{true};  // the buttons at the top of the screen can be pressed while this is true
};

const Services<EquipCraftingSwitchController, EquipWeaponPreloadController, WeaponScreenController,
               EquipAnimationsController>
    services;

}  // namespace Zendrik::Game
