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

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    for (const Shared::TrophyRoadDescription& road : _user.Metadata().TrophyRoads) {
      for (const std::string& id : road.Quests) {
        _bindings.Listen(_user.GetQuest(id).OnComplete,
                         [this](Shared::QuestData& quest, const Shared::SharedAwardResult&) {
                           _popup.QueueQuestDone.push_back(&quest.Description);
                           if (!std::exchange(_isShowing, true)) Forget(ShowProcess());
                         });
      }
    }
    _bindings.Listen(_states.OnBeforeEnterState, [this](IState*, IState&) {
      if (_entry.IsActive()) _popup.HideView(false);
      _entry.Exit();
    });
    _bindings.Listen(_states.OnGameStateChange, [this](IState*, IState&) { _popup.EndWaiting(); });
    _bindings.Listen(_exceptions.ExceptionReceived(), [this](const auto&) { DisableCharacter(); });
    _bindings.Listen(_connection.OnDialogShow, [this] { DisableCharacter(); });
    _road = co_await ViewDescriptionManager::GetViewDescription<TrophyRoadViewDescription>(TrophyRoadViewId);
  }

 private:
  // Hides the character while an error or a lost connection is reported.
  void DisableCharacter() const {
    if (_entry.Root()) _entry.Root()->Character->SetActive(false);
  }

  Awaiter<> ShowProcess() {
    using enum PopupTriggerEvent;
    while (!_popup.QueueQuestDone.empty()) {
      co_await _popup.Wait();
      const Shared::QuestDescription& quest = *_popup.QueueQuestDone.front();
      _popup.QueueQuestDone.pop_front();
      try {
        const TrophyRoadQuestViewWrapper* const entry = _road ? _road->Quests.TryGetView(quest.Id()) : nullptr;
        if (!entry) throw Framework::ArgumentRangeError("The trophy road has no look for " + quest.Id());
        const auto* const set = dynamic_cast<const TrophyRoadQuestEquipmentCollectionView*>(entry->View.get());
        const auto show = [this, &quest, set](PopupTriggerEvent) {
          return set ? ShowScenePopup(quest, set->EquipmentCollectionId) : ShowDefaultPopup(quest, false);
        };
        const PopupTriggerEvent moments = set ? PathIdle | BuilderIdle | InventoryIdle : Any;
        auto popup = std::make_unique<SimpleTaskExecutor>(show, set ? 20 : 1, moments, true);
        const Awaiter<> done = popup->WaitCompletion();
        _popups.AddRootPopup(std::move(popup));
        // Its failure is logged by the queue.
        if (!done.IsCompleted()) co_await Framework::CancellableWait(done.Waiters());
      } catch (...) {
        Engine::Log::Exception(std::current_exception());
      }
    }
    _isShowing = false;
  }

  Awaiter<> ShowDefaultPopup(const Shared::QuestDescription& quest, bool isInScene) {
    if (!co_await _popup.CreateInstanceIfRequiredAsync()) co_return;
    co_await _popup.Setup(quest, *_road, isInScene);
    _popup.ShowView();
    co_await _popup.WaitUntilHidden();
  }

  Awaiter<> ShowScenePopup(const Shared::QuestDescription& quest, std::string collectionId) {
    try {
      CharacterCustomizeBuilderFacade& look = *_clientData.TrophyCustomizationBuilder;
      look.Provider.SetStyle(_user.Metadata().EquipmentCollection.Get(collectionId));
      co_await look.FullRebuildCharacter();
      co_await _entry.Enter();
      if (_entry.Root()) _entry.Root()->AppearAnimation->Play();
    } catch (...) {
      Engine::Log::Exception(std::current_exception());
    }
    // Without the scene, the stage is announced all the same.
    if (!_entry.Root()) _entry.Exit();
    const Awaiter<> shown = ShowDefaultPopup(quest, _entry.IsActive());
    if (!shown.IsCompleted()) co_await Framework::CancellableWait(shown.Waiters());
    _entry.Exit();
    shown.GetResult();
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
  bool _isShowing = false;
  Bindings _bindings;
};

namespace {
const Services<TrophyRoadPopupsController> services;
}  // namespace

}  // namespace Zendrik::Game
