#include "Engine/Animation/Animation.h"
#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentDescription.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyCongratulationsPopup.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRewards.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRoadPopupScene.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRoadViewDescription.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizeBuilderFacade.h"

namespace Zendrik::Game {

// Congratulates the player on each power goal that they reach, one after the other. If the goal brings a set of
// clothes, the player's character is shown wearing them.
class TrophyRoadPopupsController : public IScopeStarter<SessionInstaller> {
 public:
  TrophyRoadPopupsController(Shared::IUser& user, ClientData& clientData, GameStateMachineModel& states,
                             PopupManager& popups, ExceptionsModel& exceptions,
                             IConnectionTimeoutController& connection, TrophyRoadPopupEntryService& entry,
                             TrophyCongratulationsPopupUIPresenter& popup)
      : _user(user),
        _clientData(clientData),
        _states(states),
        _popups(popups),
        _exceptions(exceptions),
        _connection(connection),
        _entry(entry),
        _popup(popup) {}

  // Called when the session begins. From now on, a popup congratulates the player on each power goal that they reach.
  // In the code, a goal is a quest, and the list of them is the trophy road.
  Awaiter<> ScopeStartAsync(CancellationToken) override {
    ShowPopupForEachGoal();
    ClosePopupWhenPlayerLeaves();

    // The character beside the popup must not cover the message about an error or a lost connection.
    _bindings.Listen(_exceptions.ExceptionReceived(), [this](const auto&) { DisableCharacter(); });
    _bindings.Listen(_connection.OnDialogShow, [this] { DisableCharacter(); });

    // Load how each goal is shown.
    _road = co_await ViewDescriptionManager::GetViewDescription<TrophyRoadViewDescription>(TrophyRoadViewId);
  }

 private:
  // From now on, adds each goal that the player reaches to a queue. ShowProcess shows a popup for each goal in it.
  void ShowPopupForEachGoal() {
    const auto onGoalReached = [this](Shared::QuestData& quest, const Shared::SharedAwardResult&) {
      _popup.QueueQuestDone.push_back(&quest.Description);
      if (_isShowing) return;  // ShowProcess is already running, and will find this goal in the queue
      _isShowing = true;
      Forget(ShowProcess());
    };
    for (const Shared::TrophyRoadDescription& road : _user.Metadata().TrophyRoads) {
      for (const std::string& id : road.Quests) _bindings.Listen(_user.GetQuest(id).OnComplete, onGoalReached);
    }
  }

  // When the player goes elsewhere, for example from the inventory to the board, closes the popup if it is open beside
  // the character, and lets the next popup come.
  void ClosePopupWhenPlayerLeaves() {
    // If the popup is open beside the character, close it together with the character's scene.
    _bindings.Listen(_states.OnBeforeEnterState, [this](IState*, IState&) {
      if (_entry.IsActive()) _popup.HideView(/*useAnimation=*/false);
      _entry.Exit();
    });

    // A screen may have asked the next popup to wait. The player has left this screen, so the popup can come now.
    _bindings.Listen(_states.OnGameStateChange, [this](IState*, IState&) { _popup.EndWaiting(); });
  }

  // Hides the character while an error or a lost connection is reported.
  void DisableCharacter() const {
    if (_entry.Root()) _entry.Root()->Character->SetActive(false);
  }

  // Called when the player has reached a power goal. Shows a popup for each goal in the queue, one after the other.
  // When the player reaches another goal meanwhile, that goal is only added to the queue.
  Awaiter<> ShowProcess() {
    while (!_popup.QueueQuestDone.empty()) {
      co_await _popup.Wait();  // a screen may want to show something else before the popup
      const Shared::QuestDescription& quest = *_popup.QueueQuestDone.front();
      _popup.QueueQuestDone.pop_front();
      try {
        std::unique_ptr<SimpleTaskExecutor> popup = MakePopup(quest);
        const Awaiter<> done = popup->WaitCompletion();
        _popups.AddRootPopup(std::move(popup));

        // Wait until the popup is closed. CancellableWait doesn't throw the popup's error: PopupManager logs it.
        if (!done.IsCompleted()) co_await Framework::CancellableWait(done.Waiters());
      } catch (...) {
        Engine::Log::Exception(std::current_exception());
      }
    }
    _isShowing = false;  // the next goal starts this function again
  }

  // Returns the popup that congratulates the player on a power goal (`quest`). Throws an error if the game's files
  // don't describe how this goal is shown.
  std::unique_ptr<SimpleTaskExecutor> MakePopup(const Shared::QuestDescription& quest) {
    const TrophyRoadQuestViewWrapper* const entry = _road ? _road->Quests.TryGetView(quest.Id()) : nullptr;
    if (!entry) throw Framework::ArgumentRangeError("The trophy road has no look for " + quest.Id());

    // If the goal brings a set of clothes, the character is shown in it beside the popup.
    const auto* const set = dynamic_cast<const TrophyRoadQuestEquipmentCollectionView*>(entry->View.get());
    if (set) return MakeScenePopup(quest, set->EquipmentCollectionId);

    // For all other goals, the popup comes without the character. It can come at any time, and no other popup may cover
    // it (overLocked).
    const auto show = [this, &quest](PopupTriggerEvent) { return ShowDefaultPopup(quest, /*isInScene=*/false); };
    return std::make_unique<SimpleTaskExecutor>(show, /*sortIndex=*/1, PopupTriggerEvent::Any, /*overLocked=*/true);
  }

  // Returns the popup for a power goal that brings a set of clothes. The character wears the set beside the popup, in a
  // scene of its own. So the popup only comes when nothing else happens on the board, in the base or in the inventory.
  // While it is open, no other popup may cover it (overLocked).
  std::unique_ptr<SimpleTaskExecutor> MakeScenePopup(const Shared::QuestDescription& quest, std::string collectionId) {
    using enum PopupTriggerEvent;
    constexpr PopupTriggerEvent whenNothingHappens = PathIdle | BuilderIdle | InventoryIdle;
    const auto show = [this, &quest, collectionId = std::move(collectionId)](PopupTriggerEvent) {
      return ShowScenePopup(quest, collectionId);
    };
    return std::make_unique<SimpleTaskExecutor>(show, /*sortIndex=*/20, whenNothingHappens, /*overLocked=*/true);
  }

  // Shows the popup that congratulates the player on a power goal. Completes when the player has closed it. `isInScene`
  // says whether the character is shown beside the popup.
  Awaiter<> ShowDefaultPopup(const Shared::QuestDescription& quest, bool isInScene) {
    const bool hasView = co_await _popup.CreateInstanceIfRequiredAsync();
    if (!hasView) co_return;
    co_await _popup.Setup(quest, *_road, isInScene);
    _popup.ShowView();
    co_await _popup.WaitUntilHidden();
  }

  // Shows the popup for a power goal that brings a set of clothes. Beside the popup, the player's character wears the
  // set, in a scene of its own.
  Awaiter<> ShowScenePopup(const Shared::QuestDescription& quest, std::string collectionId) {
    co_await TryOpenScene(std::move(collectionId));
    // If the scene couldn't be shown, this is false, and the popup comes without the character.
    const bool isInScene = _entry.IsActive();
    const Awaiter<> shown = ShowDefaultPopup(quest, isInScene);

    // Wait until the popup is over, even if it fails. Then close the scene, and only after that throw the popup's error
    // (GetResult).
    if (!shown.IsCompleted()) co_await Framework::CancellableWait(shown.Waiters());
    _entry.Exit();
    shown.GetResult();
  }

  // Called before the popup for a power goal comes. Opens the scene in which the character stands beside this popup,
  // and wears the set of clothes that the goal brings. If the scene can't be shown, the popup comes without the
  // character.
  Awaiter<> TryOpenScene(std::string collectionId) {
    try {
      CharacterCustomizeBuilderFacade& look = *_clientData.TrophyCustomizationBuilder;
      look.Provider.SetStyle(_user.Metadata().EquipmentCollection.Get(collectionId));
      co_await look.FullRebuildCharacter();
      co_await _entry.Enter();
      if (_entry.Root()) _entry.Root()->AppearAnimation->Play();
    } catch (...) {
      Engine::Log::Exception(std::current_exception());
    }

    const bool isSceneShown = _entry.Root() != nullptr;
    if (!isSceneShown) _entry.Exit();  // undoes what Enter has already done, such as the blur behind the scene
  }

  Shared::IUser& _user;
  ClientData& _clientData;
  GameStateMachineModel& _states;
  PopupManager& _popups;
  ExceptionsModel& _exceptions;
  IConnectionTimeoutController& _connection;
  TrophyRoadPopupEntryService& _entry;
  TrophyCongratulationsPopupUIPresenter& _popup;
  Ref<TrophyRoadViewDescription> _road;
  bool _isShowing = false;  // ShowProcess is running
  Bindings _bindings;
};

namespace {
const Services<TrophyRoadPopupsController> services;
}  // namespace

}  // namespace Zendrik::Game
