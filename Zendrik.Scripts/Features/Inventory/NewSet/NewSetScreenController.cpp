#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Orvane.Framework/Promises/Together.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"
#include "Zendrik.Scripts/Features/Inventory/NewSet/NewSetScreen.h"
#include "Zendrik.Scripts/Features/Inventory/Scene/CharacterEffects.h"
#include "Zendrik.Scripts/Features/Inventory/Scene/InventoryState.h"
#include "Zendrik.Scripts/Features/Inventory/Screen/InventoryViewModel.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyCongratulationsPopup.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Characters/CharacterAnimationMono.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizeBuilderFacade.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/LandingZone/AnimatedEvents.h"

namespace Zendrik::Game {

// Celebrates a complete set of clothes, and gives the player its rewards. The inventory's buttons move away, the
// character stomps, and then wears the set while the rewards appear.
class NewSetScreenController : public IStateActivatable<InventoryState>, public IStateTickable<InventoryState> {
 public:
  NewSetScreenController(InventorySceneProvider& scene, NewSetScreenViewModel& screen, InventoryViewModel& inventory,
                         RewardComponentFactory& components, TrophyCongratulationsPopupUIPresenter& trophyPopup,
                         ClientData& clientData, Shared::IUser& user)
      : _scene(scene),
        _screen(screen),
        _inventory(inventory),
        _components(components),
        _trophyPopup(trophyPopup),
        _look(*clientData.InventoryCustomizationBuilder),
        _user(user) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    Root().CharacterDrag->SetActive(true);  // the player can turn the character
    _view = MakeView<NewSetScreenView>(_screen, *Root().NewSetScreen, _components);

    // In the next frame, StateTick checks whether a set is complete.
    _isCheckDue = true;
    _equipment.emplace(_user.Equipment(), [this] { _isCheckDue = true; });

    HoldTrophyPopupDuringUpgrades();  // the popup for a power goal only comes after the celebration
    ShakeWhenCharacterStomps();
    co_return;
  }

  void StateTick() override {
    _screen.TapToContinue.Update();
    if (_isCelebrating || !_isCheckDue) return;
    _isCheckDue = false;
    CheckCollectionCompletion();
  }

  void StateDeactivate() override {
    _celebration.Stop();
    _equipment.reset();  // from now on, changes of the equipment aren't noticed
    _onScreen.ClearBindings();
    _screen.Close();
    if (_view) _view->Dispose();
    if (!_isCelebrating) return;
    _isCelebrating = false;
    WearOwnEquipment();  // during the celebration, the character may have worn the whole set
  }

 private:
  static constexpr int StompIndex = 2;  // the number of the action in which the character stomps

  InventorySceneRoot& Root() const { return *_scene.Root(); }

  // An upgrade may reach a power goal, and complete a set of clothes too. The popup for the goal waits until the set
  // has been celebrated.
  void HoldTrophyPopupDuringUpgrades() {
    for (const auto& card : _inventory.EquipmentCards) {
      _onScreen.Listen(card->OnUpgradeBegin, [this] {
        _trophyPopup.BeginWait();

        // In the next frame, StateTick checks whether a set is complete, and otherwise ends the wait. This also happens
        // if the upgrade fails.
        _isCheckDue = true;
      });
    }
  }

  void ShakeWhenCharacterStomps() {
    const auto& character = Root().Character->UserCharacterMono->CharacterAnimationMono();
    _onScreen.Listen(character.CharacterAnimatedEvents->AnimationStompAnimation, [this] {
      Forget(Root().CameraSystem->Shake());
      Root().StompExplosion->Play(Root().Character->Owner().Position());
      VibrationFeedbackComponent::Execute(HapticPreset::LightImpact);
    });
  }

  void CheckCollectionCompletion() {
    // If the set is complete, `Make` gives the player the reward for it at once, and moves on to the next set. The
    // celebration only shows this.
    const Shared::EquipmentCollectionDescription* const set = _user.EquipmentCollection().Current.Value();
    const Shared::IMakeResult made = _user.Metadata().Actions.Get("claim_equipment_collection_reward").Make(_user);
    const bool isComplete = made.IsRight();  // otherwise, the action isn't allowed
    if (isComplete) {
      _celebration.Start(Celebrate(*set, _screen.Init(*set, *made.AsRight().AwardResult)));
    } else {
      LetTrophyPopupCome();  // the popup for a power goal had to wait in case there was a set to celebrate
    }
  }

  // The popup for a power goal has waited since the upgrade (BeginWait).
  void LetTrophyPopupCome() {
    _trophyPopup.CompleteWaiting(/*showsSomethingFirst=*/true);  // now the popup only waits for the next call
    _trophyPopup.CompleteOrderedProcess();
  }

  // Shows the character in a complete set of clothes, and the rewards for it. The screen with the rewards also names
  // the set, so it can only open when `nameOfSetLoaded` has completed.
  Awaiter<> Celebrate(const Shared::EquipmentCollectionDescription& set, Awaiter<> nameOfSetLoaded) {
    _isCelebrating = true;  // no other set is celebrated meanwhile
    _inventory.IsInputEnabled.SetValue(false);

    // Wait for at least one frame, because the effect of the last upgrade only begins then.
    do {
      co_await Engine::NextFrame();
    } while (_inventory.IsMoving() || Root().Character->UserCharacterMono->IsAnyAnimationPlaying());
    co_await HideInventoryAndZoom(std::move(nameOfSetLoaded));

    Root().Character->UserCharacterMono->PlayAction(StompIndex);
    co_await Engine::Seconds(Root().OutfitChangeDelay);
    ShowSetAndRewards(set);  // the character now wears the whole set
    while (_screen.IsShown().Value()) co_await Engine::NextFrame();

    WearOwnEquipment();  // some of the player's clothes may look newer than this set
    Forget(Root().CameraSystem->ZoomOut());
    co_await _inventory.Show();
    _inventory.IsInputEnabled.SetValue(true);
    _isCelebrating = false;

    // In the next frame, StateTick checks whether the next set is complete as well. If it isn't, a popup can come that
    // has waited: it congratulates the player if they have reached a certain power.
    _isCheckDue = true;
  }

  // Prepares the celebration of a complete set of clothes. Completes when the inventory has moved away, the camera is
  // near the character, and the name of the set has been loaded, which the next screen shows.
  Awaiter<> HideInventoryAndZoom(Awaiter<> nameOfSetLoaded) {
    Root().CharacterDrag->SetActive(false);  // the player can't turn the character now
    Root().RotateToFace();
    Root().ArrowsAnimation->Play();  // golden arrows appear beside the character
    const std::vector<Awaiter<>> preparations{_inventory.Hide(), Root().CameraSystem->Zoom(), nameOfSetLoaded};
    return Framework::AllOf(preparations);
  }

  void ShowSetAndRewards(const Shared::EquipmentCollectionDescription& set) {
    Root().CharacterDrag->SetActive(true);  // the player can turn the character again
    _look.Provider.SetStyle(set);           // the character wears the whole set
    Forget(_look.FullRebuildCharacter());
    _screen.Open();                        // shows the rewards
    Root().ArrowsAnimation->PlayInvert();  // the golden arrows beside the character disappear
  }

  // During the celebration, the character wears the complete set, although some of the player's clothes may already
  // look newer.
  void WearOwnEquipment() {
    _look.Provider.ResetStyle();
    Forget(_look.FullRebuildCharacter());
  }

  InventorySceneProvider& _scene;
  NewSetScreenViewModel& _screen;
  InventoryViewModel& _inventory;
  RewardComponentFactory& _components;
  TrophyCongratulationsPopupUIPresenter& _trophyPopup;
  CharacterCustomizeBuilderFacade& _look;
  Shared::IUser& _user;
  std::unique_ptr<ViewBase> _view;
  std::optional<Shared::SharedDataObserver> _equipment;
  Bindings _onScreen;
  bool _isCheckDue = false;  // something has changed, so a set may be complete
  bool _isCelebrating = false;
  Framework::Tasks _celebration;
};

namespace {
const Services<NewSetScreenController> services;
}  // namespace

}  // namespace Zendrik::Game
