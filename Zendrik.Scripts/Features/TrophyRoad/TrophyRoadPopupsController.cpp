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
        _characterScene(entry),
        _congratulations(popup) {}

  // Called when the session begins. In the code, a power goal is a quest, and the list of all goals is the trophy road.
  Awaiter<> ScopeStartAsync(CancellationToken) override {
    ShowPopupForEachGoal();
    ClosePopupWhenPlayerLeaves();

    // The character beside the popup must not cover the message about an error or a lost connection.
    _bindings.Listen(_exceptions.ExceptionReceived(), [this](const auto&) { DisableCharacter(); });
    _bindings.Listen(_connection.OnDialogShow, [this] { DisableCharacter(); });

    _goalLooks = co_await ViewDescriptionManager::GetViewDescription<TrophyRoadViewDescription>(TrophyRoadViewId);
  }

 private:
  void ShowPopupForEachGoal() {
    const auto onGoalReached = [this](Shared::QuestData& quest, const Shared::SharedAwardResult&) {
      _congratulations.QueueQuestDone.push_back(&quest.Description);
      if (_isShowing) return;  // ShowProcess is already running, and will find this goal in the queue
      _isShowing = true;
      Forget(ShowProcess());
    };
    for (const Shared::TrophyRoadDescription& road : _user.Metadata().TrophyRoads) {
      for (const std::string& id : road.Quests) _bindings.Listen(_user.GetQuest(id).OnComplete, onGoalReached);
    }
  }

  void ClosePopupWhenPlayerLeaves() {
    // Raised when the player goes elsewhere, for example from the board to the base. If the popup is shown in a scene
    // of its own, beside the character, both close now.
    _bindings.Listen(_states.OnBeforeEnterState, [this](IState*, IState&) {
      if (_characterScene.IsActive()) _congratulations.HideView(/*useAnimation=*/false);
      _characterScene.Exit();
    });

    // A screen that the player has left may have asked the next popup to wait.
    _bindings.Listen(_states.OnGameStateChange, [this](IState*, IState&) { _congratulations.EndWaiting(); });
  }

  void DisableCharacter() const {
    if (_characterScene.Root()) _characterScene.Root()->Character->SetActive(false);
  }

  // Called when the player has reached a power goal. Shows the popup that congratulates them (_congratulations). They
  // may reach further goals meanwhile.
  Awaiter<> ShowProcess() {
    while (!_congratulations.QueueQuestDone.empty()) {
      co_await _congratulations.Wait();  // a screen may want to show something else before the popup
      const Shared::QuestDescription& quest = *_congratulations.QueueQuestDone.front();
      _congratulations.QueueQuestDone.pop_front();
      try {
        std::unique_ptr<SimpleTaskExecutor> popup = MakePopup(quest);
        const Awaiter<> done = popup->WaitCompletion();
        _popups.AddRootPopup(std::move(popup));

        // CancellableWait doesn't throw the popup's error: PopupManager logs it.
        if (!done.IsCompleted()) co_await Framework::CancellableWait(done.Waiters());
      } catch (...) {
        Engine::Log::Exception(std::current_exception());
      }
    }
    _isShowing = false;  // the next goal starts this function again
  }

  // When the player has reached a power goal (`quest`), such as 500 power, this popup congratulates them.
  std::unique_ptr<SimpleTaskExecutor> MakePopup(const Shared::QuestDescription& quest) {
    // If the goal brings a set of clothes, the character is shown in it beside the popup.
    const TrophyRoadQuestViewWrapper* const entry = _goalLooks ? _goalLooks->Quests.TryGetView(quest.Id()) : nullptr;
    const auto* const set =
        entry ? dynamic_cast<const TrophyRoadQuestEquipmentCollectionView*>(entry->View.get()) : nullptr;
    if (set) return MakeScenePopup(quest, set->EquipmentCollectionId);

    // Otherwise, the popup comes alone. As long as it is open, no other popup may lie over it (overLocked).
    const auto show = [this, &quest](PopupTriggerEvent) { return ShowDefaultPopup(quest, /*isInScene=*/false); };
    return std::make_unique<SimpleTaskExecutor>(show, /*sortIndex=*/1, PopupTriggerEvent::Any, /*overLocked=*/true);
  }

  // The character wears a new set of clothes beside this popup, in a scene of its own. No other popup may cover it
  // (overLocked).
  std::unique_ptr<SimpleTaskExecutor> MakeScenePopup(const Shared::QuestDescription& quest, std::string collectionId) {
    using enum PopupTriggerEvent;
    constexpr PopupTriggerEvent whenNothingHappens = PathIdle | BuilderIdle | InventoryIdle;
    const auto show = [this, &quest, collectionId = std::move(collectionId)](PopupTriggerEvent) {
      return ShowScenePopup(quest, collectionId);
    };
    return std::make_unique<SimpleTaskExecutor>(show, /*sortIndex=*/20, whenNothingHappens, /*overLocked=*/true);
  }

  // Congratulates the player on a power goal (`quest`). If `isInScene` is true, their character stands beside the
  // popup.
  Awaiter<> ShowDefaultPopup(const Shared::QuestDescription& quest, bool isInScene) {
    const bool hasView = co_await _congratulations.CreateInstanceIfRequiredAsync();
    if (!hasView) co_return;
    co_await _congratulations.Setup(quest, *_goalLooks, isInScene);  // _goalLooks describes how each goal is shown
    _congratulations.ShowView();
    co_await _congratulations.WaitUntilHidden();
  }

  // The player gets a set of clothes (`collectionId`) for reaching a power goal (`quest`). So the popup for this goal
  // comes in a scene in which their character wears these clothes.
  Awaiter<> ShowScenePopup(const Shared::QuestDescription& quest, std::string collectionId) {
    co_await TryOpenScene(std::move(collectionId));
    // If the scene couldn't be shown, this is false, and the popup comes without the character.
    const bool isInScene = _characterScene.IsActive();
    const Awaiter<> shown = ShowDefaultPopup(quest, isInScene);

    // The scene has to be closed even if the popup fails. GetResult throws the popup's error.
    if (!shown.IsCompleted()) co_await Framework::CancellableWait(shown.Waiters());
    _characterScene.Exit();
    shown.GetResult();
  }

  // Opens the scene in which the character wears this set of clothes. If it can't be shown, the popup comes without the
  // character.
  Awaiter<> TryOpenScene(std::string collectionId) {
    try {
      CharacterCustomizeBuilderFacade& look = *_clientData.TrophyCustomizationBuilder;
      look.Provider.SetStyle(_user.Metadata().EquipmentCollection.Get(collectionId));
      co_await look.FullRebuildCharacter();
      co_await _characterScene.Enter();
      if (_characterScene.Root()) _characterScene.Root()->AppearAnimation->Play();
    } catch (...) {
      Engine::Log::Exception(std::current_exception());
    }

    const bool isSceneShown = _characterScene.Root() != nullptr;
    if (!isSceneShown) _characterScene.Exit();  // undoes what Enter has already done, such as the blur behind the scene
  }

  Shared::IUser& _user;
  ClientData& _clientData;
  GameStateMachineModel& _states;
  PopupManager& _popups;
  ExceptionsModel& _exceptions;
  IConnectionTimeoutController& _connection;
  TrophyRoadPopupEntryService& _characterScene;
  TrophyCongratulationsPopupUIPresenter& _congratulations;
  Ref<TrophyRoadViewDescription> _goalLooks;  // null until it is loaded
  bool _isShowing = false;                    // ShowProcess is running
  Bindings _bindings;
};

namespace {
const Services<TrophyRoadPopupsController> services;
}  // namespace

}  // namespace Zendrik::Game
