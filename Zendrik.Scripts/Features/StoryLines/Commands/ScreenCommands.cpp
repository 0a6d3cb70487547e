#include "Zendrik.Scripts/Features/Base/Workshop/WeaponScreen.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"
#include "Zendrik.Scripts/Features/Inventory/NewSet/NewSetScreen.h"
#include "Zendrik.Scripts/Features/Inventory/Scene/InventoryState.h"
#include "Zendrik.Scripts/Features/Inventory/Screen/InventoryViewModel.h"
#include "Zendrik.Scripts/Features/Map/Locations/LocationInfo.h"
#include "Zendrik.Scripts/Features/Mining/LevelUp.h"
#include "Zendrik.Scripts/Features/Mining/MiningPopup.h"
#include "Zendrik.Scripts/Features/Mining/MiningScreen.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Features/StoryLines/Commands/Awaiters.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyCongratulationsPopup.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

// These commands of the story lines wait until a screen opens or closes. One of them gives the player back the cards,
// buttons and panels that the tutorial has locked or hidden.
namespace Zendrik::Game {
namespace {

enum class ActionWaitType { Open, Close, OpenThenClose };

bool IsOnScreen(const ViewModelBase& screen) {
  return screen.IsShown().Value();
}
bool IsOnScreen(const UIViewPresenterBase& screen) {
  return screen.ViewIsShowed().Value();
}
bool IsOnScreen(const BindingViewModel& screen) {
  return screen.IsShowed();
}

template <class TScreen>
struct WaitScreenCommand : StoryLineCommandScriptable {
  ActionWaitType ActionWait = ActionWaitType::Open;
  static constexpr Members<&WaitScreenCommand::ActionWait> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const TScreen& screen = story.Resolve<TScreen>();
    const bool waitsForOpening = ActionWait != ActionWaitType::Close;
    const bool waitsForClosing = ActionWait != ActionWaitType::Open;

    // CanCome returns false if the screen won't open anymore.
    if (waitsForOpening) co_await WaitUntil([&] { return IsOnScreen(screen) || !CanCome(story); });
    if (waitsForClosing) co_await WaitUntil([&] { return !IsOnScreen(screen); });
  }

  virtual bool CanCome(const StoryResolver&) const { return true; }
};

// The screen that celebrates a new set of equipment can only open in the inventory.
struct AwaitNewInventorySetCommand : WaitScreenCommand<NewSetScreenViewModel> {
  bool CanCome(const StoryResolver& story) const override {
    return story.Resolve<GameStateMachineModel>().IsIn<InventoryState>();
  }
};
struct WaitBottomPanelCommandScriptable : WaitScreenCommand<BottomPanelUIPresenter> {};
struct WaitCloseAutorewardLVLUpScreenCommandScriptable : WaitScreenCommand<AutorewardLvlUpViewModel> {};
struct WaitEventRewardScreenCommandScriptable : WaitScreenCommand<EventRewardScreenViewModel> {};
struct WaitUniversalAutoRewardScreenCommandScriptable : WaitScreenCommand<UniversalAutoRewardScreenViewModel> {};
struct WaitUniversalRewardScreenCommandScriptable : WaitScreenCommand<UniversalRewardScreenViewModel> {};

struct WaitCloseTrophyRoadCommandScriptable : StoryLineCommandScriptable {
  Game::PopupTriggerEvent PopupTriggerEvent = Game::PopupTriggerEvent::Any;
  static constexpr Members<&WaitCloseTrophyRoadCommandScriptable::PopupTriggerEvent> DeclareFields{};

  // Waits until the player has closed all popups, also the one that congratulates them when they have reached a certain
  // power (the "trophy"). The command's member PopupTriggerEvent names a moment, such as the end of a roll: popups that
  // open only then are awaited, too.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& trophy = story.Resolve<TrophyCongratulationsPopupUIPresenter>();
    const PopupManager& popups = story.Resolve<PopupManager>();
    const Game::PopupTriggerEvent moment = PopupTriggerEvent;
    co_await WaitUntil([&] {
      const bool hasPopups = popups.HasAwaitingPopups({moment}) || popups.IsExecutingPopups();
      return !hasPopups && !IsOnScreen(trophy);
    });
  }
};

struct ClearTutorialCommand : InstantStoryCommand {
  // Gives back the cards, buttons and panels that the tutorial may have locked or hidden. A locked screen stays locked.
  void Do(StoryResolver& story) override {
    story.Resolve<ClientData>().StoryLinesData.Clear();  // its flags have hidden the building cards in the base
    for (const auto& card : story.Resolve<InventoryViewModel>().EquipmentCards) card->IsLockByTutorial.SetValue({});

    // The code calls the mine AutoReward. Its chest is shown over the map.
    AutoRewardMapScreenModel& map = story.Resolve<AutoRewardScreenViewModel>().Model();
    map.ChestActive.SetValue(true);
    map.BottomPanelActive.SetValue(true);
    map.HideCloseBtn.SetValue(false);

    story.Resolve<AutoRewardPopUpNViewModel>().IsActiveCloseBtnField.SetValue(true);
    story.Resolve<GlobalMapLocationInfoViewModel>().ShowCloseBtn.SetValue(true);
    auto& workshop = story.Resolve<WeaponScreenUIPresenter>();
    if (workshop.HasViewInstance()) workshop.SetCloseButtonActive(true);
  }
};

const Register<AwaitNewInventorySetCommand, WaitBottomPanelCommandScriptable,
               WaitCloseAutorewardLVLUpScreenCommandScriptable, WaitEventRewardScreenCommandScriptable,
               WaitUniversalAutoRewardScreenCommandScriptable, WaitUniversalRewardScreenCommandScriptable,
               WaitCloseTrophyRoadCommandScriptable, ClearTutorialCommand>
    classes;

}  // namespace
}  // namespace Zendrik::Game
