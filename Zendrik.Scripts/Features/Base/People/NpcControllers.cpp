// What happens when the player taps the people of a base, and when these people bring a gift.
#include <fmt/format.h>

#include <list>

#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Base/People/NpcBubbles.h"
#include "Zendrik.Scripts/Features/Base/People/Npcs.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderHooks.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Interface/Screens/UILayerStackManager.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"

namespace Zendrik::Game {

// Lets the player tap certain people in a base, such as a stranger whom they meet there. The game then carries out the
// actions that are listed for this person. A person whose actions aren't possible when the player enters the base is
// hidden.
class NpcActionsController final : public IAnyBaseActivatable {
 public:
  NpcActionsController(Shared::IUser& user, ShownBuilder& shown) : _user(user), _shown(shown) {}

  // ActionsData lists the people who do something for the player when they are tapped.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    const BuilderSceneRoot* const root = _shown.Root();
    if (!root) co_return;
    _container = root->NpcActionsContainerMono;
    if (!_container) co_return;

    for (const NpcActionsData& entry : _container->ActionsData) {
      if (Stays(entry)) {
        _taps.Listen(entry.ClickHandler->OnClick, [this, npc = entry.Controller] { OnClick(npc); });
      } else {
        entry.Controller->Deactivate();  // hides the person, because a tap on them couldn't do anything
      }
    }
  }
  void StateDeactivate() override { _taps.ClearBindings(); }

 private:
  // Most people are hidden if the game can't carry out what a tap on them does.
  bool Stays(const NpcActionsData& person) const {
    if (person.EnableNpcIfCompleted) return true;
    return std::ranges::all_of(person.OnClickActionsIds, [this](const std::string& id) { return IsPossible(id); });
  }

  // An action counts as possible if its requirements are met, even if the player can't pay for it yet.
  bool IsPossible(const std::string& actionId) const {
    const Shared::ActionDescription* const action = _user.Metadata().Actions.TryGet(actionId);
    if (!action) return false;  // the configuration doesn't have it
    const Shared::ICheckResult check = action->Check(_user);
    return check.IsRight() || check.AsLeft().CheckRequirement.IsRight();
  }

  void OnClick(const Ref<NpcControllerMono>& npc) const {
    for (const NpcActionsData& entry : _container->ActionsData) {
      if (entry.Controller != npc) continue;
      for (const std::string& id : entry.OnClickActionsIds) {
        if (IsPossible(id)) _user.Metadata().Actions.Get(id).Make(_user);
      }
    }
  }

  Shared::IUser& _user;
  ShownBuilder& _shown;
  Ref<NpcActionsContainerMono> _container;
  Bindings _taps;
};

// Lets a walker (one of the people who live in the base) say something when the player taps them. Each walker has a
// bubble of their own, which is created at the first tap.
class NpcBubbleTextController final : public IAnyBaseActivatable, public IAnyBaseTickable {
 public:
  NpcBubbleTextController(ShownBuilder& shown, MultipleUIPresenterFactory& factory, UILayerStackManager& layers)
      : _shown(shown), _factory(factory), _layers(layers) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    const BuilderSceneRoot* const root = _shown.Root();
    if (!root || !root->NpcAdditionalHolder) co_return;
    for (const NpcContainersPartCouple& couple : root->NpcAdditionalHolder->NpcWalkers) {
      if (!couple.NpcWalker->ClickHandler) continue;  // this walker can't be tapped
      _whileInBase.Listen(couple.NpcWalker->ClickHandler->OnClick,
                          [this, npc = couple.NpcWalker->NpcControllerMono] { _whileInBase.StartTask(Say(npc)); });
    }

    // When the player goes to another floor, the people who were speaking may be out of sight.
    _whileInBase.Listen(root->BuilderObject->BuilderFloors.CurrentBuilderFloor().Changed, [this](auto&&...) {
      for (const auto& [npc, bubble] : _bubbles) {
        if (bubble) bubble->HideView(/*useAnimation=*/false);
      }
    });
  }

  void StateTick() override {
    for (const auto& [npc, bubble] : _bubbles) {
      if (bubble && bubble->ViewIsShowed().Value()) bubble->Update();
    }
  }

  void StateDeactivate() override {
    _whileInBase.ClearBindings();
    _bubbles.clear();
  }

 private:
  Awaiter<> Say(Ref<NpcControllerMono> npc) {
    const auto [entry, isFirstTap] = _bubbles.try_emplace(npc.InstanceId());
    auto& bubble = entry->second;
    if (isFirstTap) {  // create this person's bubble
      bubble = co_await _factory.Instantiate<NpcBubbleTextItemUIPresenter>(_layers[UILayerStackType::BackLayer]);
    }

    // There is no bubble if an earlier tap is still creating it, or if it couldn't be loaded.
    if (!bubble || bubble->ViewIsShowed().Value()) co_return;

    const auto& phrases = _shown.Root()->BuilderViewDescription->BuilderNpcsTextsContainer;
    const bool hasPhrases = phrases && !phrases->NpcLocalizeTerms.empty();
    if (hasPhrases) bubble->Say(npc->Owner(), phrases->GetRandomTerm());
  }

  ShownBuilder& _shown;
  MultipleUIPresenterFactory& _factory;
  UILayerStackManager& _layers;
  std::map<std::uint64_t, std::unique_ptr<NpcBubbleTextItemUIPresenter>> _bubbles;
  Bindings _whileInBase;
};

// Lets somebody in the player's current base offer a gift, as soon as the player has earned one. The gift is offered by
// the person who has come to the base last.
class NpcBubbleGiftController final : public IAnyBaseActivatable, public IAnyBaseTickable {
 public:
  NpcBubbleGiftController(Shared::IUser& user, ShownBuilder& shown, MultipleUIPresenterFactory& factory,
                          UILayerStackManager& layers)
      : _user(user), _shown(shown), _factory(factory), _layers(layers) {}

  Awaiter<> StateActivateAsync(CancellationToken token) override {
    _root = _shown.Root();
    if (!_root || !_root->NpcAdditionalHolder) co_return;
    const bool isCurrentBase = _root->BuilderDescription == _user.CurrentBuilder().Value();
    if (!isCurrentBase) co_return;  // gifts are only offered in the current base
    WarnOfUnknownBuildings();       // only writes to the log

    // Create the bubble in which the gift is shown. Don't wait for it, because the base stays empty until this function
    // has ended.
    Forget(CreateBubble(token));
  }

  // A person in the base can offer the player a gift, in a bubble above their head. Shows this bubble as soon as there
  // is a gift, and hides it when the player can't take the gift any more.
  void StateTick() override {
    if (!_bubble || !_root) return;  // there are no gifts in this base, or the bubble is still being loaded

    const bool isGiftShown = _bubble->ViewIsShowed().Value();
    if (isGiftShown) {
      _bubble->Update();
      const bool isBeingCollected = _bubble->IsHideProcessing();
      if (!isBeingCollected && !IsDue()) _bubble->HideView(/*useAnimation=*/false);
      return;
    }

    ChooseGiver();
    if (IsDue() && _root->Animations->IsComplete()) _bubble->Offer(*_root, *_giver->NpcControllerMono);
  }

  void StateDeactivate() override {
    _bubble.reset();
    _giver = nullptr;
    _unknown.clear();
  }

 private:
  // Logs a warning whenever a building changes that BuildingViews doesn't describe, and which so can't be shown.
  void WarnOfUnknownBuildings() {
    const BuilderViewDescription& look = *_root->BuilderViewDescription;
    for (const std::string& id : _root->BuilderDescription->Buildings) {
      if (look.BuildingViews.TryGetView(id)) continue;
      _unknown.emplace_back(_user.GetBuilding(id), [id, &look] {
        Engine::Logger::LogWarning(fmt::format("Failed to find {} in {} builder", id, look.Id()));
      });
    }
  }

  Awaiter<> CreateBubble(CancellationToken token) {
    auto bubble = co_await _factory.Instantiate<NpcBubbleGiftItemUIPresenter>(_layers[UILayerStackType::BackLayer]);
    if (!token.IsCancelled()) _bubble = std::move(bubble);
  }

  // The walkers are listed in the order in which they come, and the last one who has come brings the gift.
  void ChooseGiver() {
    for (const NpcContainersPartCouple& couple : _root->NpcAdditionalHolder->NpcWalkers) {
      const bool hasCome = couple.NpcWalker->WasInitialized;
      if (hasCome) _giver = couple.NpcWalker;
    }
  }

  // Returns whether the player can see and take a gift now.
  bool IsDue() const {
    // While a lesson locks the screen, the player couldn't tap the gift.
    const bool isScreenLocked = UiBlockController::Instance().IsActive();
    if (isScreenLocked) return false;

    const bool needsRepair = Shared::HasBrokeBuilding(_user).has_value();  // raiders have broken chests
    if (!_giver || !_giver->IsActiveNpc() || needsRepair) return false;

    const BuilderMono& base = *_root->BuilderObject;
    const int floor = base.Buildings.at(_giver->NpcControllerMono->BuildingIndex)->BuildingFloorNumber;
    if (floor != base.BuilderFloors.CurrentBuilderFloor().Value()) return false;

    // Each upgrade in the base brings a point. With enough points, the player gets a gift.
    const std::int64_t points = _user.GetCounter("builder_reward_complete_points").Amount();
    const std::int64_t pointsOfGift = _user.GetCounter("builder_reward_activation_points").Amount();
    return points >= pointsOfGift;
  }

  Shared::IUser& _user;
  ShownBuilder& _shown;
  MultipleUIPresenterFactory& _factory;
  UILayerStackManager& _layers;
  Ref<BuilderSceneRoot> _root;
  Ref<NpcContainerMono> _giver;
  std::unique_ptr<NpcBubbleGiftItemUIPresenter> _bubble;
  std::list<Shared::SharedDataObserver> _unknown;  // log each change of a building that BuildingViews lacks
};

const Services<NpcActionsController, NpcBubbleTextController, NpcBubbleGiftController> services;

}  // namespace Zendrik::Game
