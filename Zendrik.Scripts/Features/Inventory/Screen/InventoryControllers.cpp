// What the inventory needs while the player is there: its screen, its sounds and its popups.

#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Hud/TopPanel/TopPanel.h"
#include "Zendrik.Scripts/Features/Inventory/Scene/InventoryState.h"
#include "Zendrik.Scripts/Features/Inventory/Screen/InventoryUIView.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

// Shows the inventory's screen, and moves its cards.
class InventoryUIController : public IStateActivatable<InventoryState>, public IStateTickable<InventoryState> {
 public:
  InventoryUIController(InventorySceneProvider& scene, InventoryViewModel& inventory, TopPanelUIPresenter& topPanel,
                        ScenariosService& scenarios)
      : _scene(scene), _inventory(inventory), _topPanel(topPanel), _scenarios(scenarios) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    _view = MakeView<InventoryUIView>(_inventory, *_scene.Root(), _topPanel, _scenarios);
    return _inventory.Activate();
  }

  void StateTick() override {
    _scene.Root()->Animations.EvaluateTick();
    _scene.Root()->CardsAnimation.EvaluateTick();
  }

  void StateDeactivate() override {
    _inventory.Close();
    if (_view) _view->Dispose();
  }

 private:
  InventorySceneProvider& _scene;
  InventoryViewModel& _inventory;
  TopPanelUIPresenter& _topPanel;
  ScenariosService& _scenarios;
  std::unique_ptr<ViewBase> _view;
};

// Plays a sound when an upgrade brings an item to the next set of clothes.
class InventoryAudioController : public IStateActivatable<InventoryState> {
 public:
  InventoryAudioController(InventoryViewModel& inventory, AudioManager& audio) : _inventory(inventory), _audio(audio) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    _sound = _audio.References.InventoryAudioDescription.EquipmentCardFinalGradeUpgradeSound.Key;
    Forget(_audio.Preload(_sound));

    // After several upgrades (grades), an item gets a new look. The last of them is the "final grade".
    for (const auto& card : _inventory.EquipmentCards) {
      _upgrades.Listen(card->OnUpgradeComplete, [this](bool hasNewLook) {
        if (hasNewLook) _audio.Play(AudioGroupType::Inventory, _sound);
      });
    }
    co_return;
  }
  void StateDeactivate() override {
    _upgrades.ClearBindings();
    _audio.Free(std::exchange(_sound, {}));
  }

 private:
  InventoryViewModel& _inventory;
  AudioManager& _audio;
  Bindings _upgrades;
  std::string _sound;
};

// Shows the popups that are waiting for the inventory, as soon as nothing else happens there.
class InventoryIdleTriggerController : public IStateTickable<InventoryState> {
 public:
  InventoryIdleTriggerController(InventoryViewModel& inventory, PopupManager& popups, ScenariosService& scenarios)
      : _inventory(inventory), _popups(popups), _scenarios(scenarios) {}

  void StateTick() override {
    const bool isBusy = _scenarios.NeedWait() || !_inventory.IsInputEnabled.Value();
    if (isBusy) return;
    if (_popups.IsDue(PopupTriggerEvent::InventoryIdle)) Forget(_popups.TryExecute(PopupTriggerEvent::InventoryIdle));
  }

 private:
  InventoryViewModel& _inventory;
  PopupManager& _popups;
  ScenariosService& _scenarios;
};

namespace {
const Services<InventoryUIController, InventoryAudioController, InventoryIdleTriggerController> services;
}  // namespace

}  // namespace Zendrik::Game
