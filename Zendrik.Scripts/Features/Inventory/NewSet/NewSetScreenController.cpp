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
// character stomps, and then wears the set while the rewards appear. The controller checks whether a set is complete
// when the player enters the inventory, and after each upgrade. An upgrade can also reach a power goal, but the popup
// for it waits until this check is over.
class NewSetScreenController : public IStateActivatable<InventoryState>, public IStateTickable<InventoryState> {
 public:
  NewSetScreenController(InventorySceneProvider& scene, NewSetScreenViewModel& screen, InventoryViewModel& inventory,
                         RewardComponentFactory& components, TrophyCongratulationsPopupUIPresenter& trophy,
                         ClientData& clientData, Shared::IUser& user)
      : _scene(scene),
        _screen(screen),
        _inventory(inventory),
        _components(components),
        _trophy(trophy),
        _look(*clientData.InventoryCustomizationBuilder),
        _user(user) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    Root().CharacterDrag->SetActive(true);
    _view = MakeView<NewSetScreenView>(_screen, *Root().NewSetScreen, _components);
    _equipment.emplace(_user.Equipment(), [this] { _isCheckDue = true; });
    for (const auto& card : _inventory.EquipmentCards) {
      _onScreen.Listen(card->OnUpgradeBegin, [this] {
        _trophy.BeginWait();
        _isCheckDue = true;
      });
    }
    _onScreen.Listen(
        Root().Character->UserCharacterMono->CharacterAnimationMono().CharacterAnimatedEvents->AnimationStompAnimation,
        [this] {
          Forget(Root().CameraSystem->Shake());
          Root().StompExplosion->Play(Root().Character->Owner().Position());
          VibrationFeedbackComponent::Execute(HapticPreset::LightImpact);
        });
    _isCheckDue = true;
    co_return;
  }

  void StateTick() override {
    _screen.TapToContinue.Update();
    if (!_isCelebrating && std::exchange(_isCheckDue, false)) CheckCollectionCompletion();
  }

  void StateDeactivate() override {
    _celebration.Stop();
    _equipment.reset();
    _onScreen.ClearBindings();
    _screen.Close();
    if (_view) _view->Dispose();
    if (std::exchange(_isCelebrating, false)) WearOwnEquipment();
  }

 private:
  static constexpr int StompIndex = 2;

  InventorySceneRoot& Root() const { return *_scene.Root(); }

  void CheckCollectionCompletion() {
    const Shared::EquipmentCollectionDescription* const set = _user.EquipmentCollection().Current.Value();
    const Shared::IMakeResult made = _user.Metadata().Actions.Get("claim_equipment_collection_reward").Make(_user);
    if (made.IsRight()) return _celebration.Start(Celebrate(*set, _screen.Init(*set, *made.AsRight().AwardResult)));
    _trophy.CompleteWaiting(true);
    _trophy.CompleteOrderedProcess();
  }

  Awaiter<> Celebrate(const Shared::EquipmentCollectionDescription& set, Awaiter<> screenReady) {
    _isCelebrating = true;
    _inventory.IsInputEnabled.SetValue(false);
    // The look follows the equipment a frame later.
    do {
      co_await Engine::NextFrame();
    } while (_inventory.IsMoving() || Root().Character->UserCharacterMono->IsAnyAnimationPlaying());

    Root().CharacterDrag->SetActive(false);
    Root().RotateToFace();
    Root().ArrowsAnimation->Play();
    const std::vector<Awaiter<>> preparations{_inventory.Hide(), Root().CameraSystem->Zoom(), screenReady};
    co_await Framework::AllOf(preparations);
    Root().Character->UserCharacterMono->PlayAction(StompIndex);
    co_await Engine::Seconds(Root().OutfitChangeDelay);
    Root().CharacterDrag->SetActive(true);
    _look.Provider.SetStyle(set);
    Forget(_look.FullRebuildCharacter());
    _screen.Open();
    Root().ArrowsAnimation->PlayInvert();
    while (_screen.IsShown().Value()) co_await Engine::NextFrame();

    WearOwnEquipment();
    Forget(Root().CameraSystem->ZoomOut());
    co_await _inventory.Show();
    _inventory.IsInputEnabled.SetValue(true);
    _isCelebrating = false;
    // The next one may be complete as well.
    _isCheckDue = true;
  }

  void WearOwnEquipment() {
    _look.Provider.ResetStyle();
    Forget(_look.FullRebuildCharacter());
  }

  InventorySceneProvider& _scene;
  NewSetScreenViewModel& _screen;
  InventoryViewModel& _inventory;
  RewardComponentFactory& _components;
  TrophyCongratulationsPopupUIPresenter& _trophy;
  CharacterCustomizeBuilderFacade& _look;
  Shared::IUser& _user;
  std::unique_ptr<ViewBase> _view;
  std::optional<Shared::SharedDataObserver> _equipment;
  Bindings _onScreen;
  bool _isCheckDue = false, _isCelebrating = false;
  Framework::Tasks _celebration;
};

namespace {
const Services<NewSetScreenController> services;
}  // namespace

}  // namespace Zendrik::Game
