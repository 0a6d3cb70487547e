#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Inventory/NewSet/NewSetScreen.h"
#include "Zendrik.Scripts/Features/Inventory/Scene/InventoryState.h"
#include "Zendrik.Scripts/Features/Inventory/Screen/InventoryViewModel.h"
#include "Zendrik.Scripts/Features/StoryLines/Commands/Awaiters.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"

namespace Zendrik::Game {
namespace {

const auto& EquipmentCardsOf(const StoryResolver& story) {
  return story.Resolve<InventoryViewModel>().EquipmentCards;
}

struct OpenInventoryCommandScriptable : StoryLineCommandScriptable {
  enum class WindowAction { Open, Close };

  WindowAction Action = WindowAction::Open;
  static constexpr Members<&OpenInventoryCommandScriptable::Action> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    co_await WaitRoot<InventorySceneProvider>(story);
    auto& screen = story.Resolve<InventoryViewModel>();
    if (screen.IsShown().Value() == (Action == WindowAction::Open)) co_return;
    if (Action == WindowAction::Close) co_return screen.Close();
    screen.Open();
    Engine::Logger::Log(std::string("Open Inventory UI BLOCK ") +
                        (UiBlockController::Instance().IsActive() ? "True" : "False"));
  }
};

struct HighlightInventoryCardCommandScriptable : InstantStoryCommand {
  std::vector<std::string> LockSlots;
  static constexpr Members<&HighlightInventoryCardCommandScriptable::LockSlots> DeclareFields{};

  void Do(StoryResolver& story) override {
    for (const auto& card : EquipmentCardsOf(story)) {
      card->IsLockByTutorial.SetValue({std::ranges::count(LockSlots, card->Type) > 0, false});
    }
  }
};

struct BlockInventoryCardIntervalIndexCommandScriptable : InstantStoryCommand {
  int IntervalGradeIndex = 0;
  static constexpr Members<&BlockInventoryCardIntervalIndexCommandScriptable::IntervalGradeIndex> DeclareFields{};

  void Do(StoryResolver& story) override {
    for (const auto& card : EquipmentCardsOf(story)) card->TryBlock(1, IntervalGradeIndex, 1);
  }
};

struct ClearInventorySlotsCommand : InstantStoryCommand {
  void Do(StoryResolver& story) override {
    for (const auto& card : EquipmentCardsOf(story)) card->IsLockByTutorial.SetValue({});
  }
};

struct InventoryCloseBtnStateCommandScriptable : InstantStoryCommand {
  bool EnableCloseBtn = false;
  static constexpr Members<&InventoryCloseBtnStateCommandScriptable::EnableCloseBtn> DeclareFields{};

  void Do(StoryResolver& story) override {
    story.Resolve<InventoryViewModel>().CanShowCloseButton.SetValue(EnableCloseBtn);
  }
};

struct SetAutoRunAnimationInventorySetCompleteCommandScriptable : InstantStoryCommand {
  bool AutoAnimation = false;
  static constexpr Members<&SetAutoRunAnimationInventorySetCompleteCommandScriptable::AutoAnimation> DeclareFields{};

  void Do(StoryResolver& story) override {
    story.Resolve<NewSetScreenViewModel>().AutoRunAnimation.SetValue(AutoAnimation);
  }
};

struct InventoryDownPanelStateCommandScriptable : InstantStoryCommand {
  bool EnablePanelState = false;
  static constexpr Members<&InventoryDownPanelStateCommandScriptable::EnablePanelState> DeclareFields{};

  void Do(StoryResolver&) override { Engine::Logger::LogWarning("Check if delete or improve"); }
};

struct GradeCardsCommand : StoryLineCommandScriptable {
  int IntervalGradeIndex = 0;
  std::vector<std::string> Ids{"equipment_legs", "equipment_hat", "equipment_boots", "equipment_torso",
                               "equipment_backpack"};
  static constexpr Members<&GradeCardsCommand::IntervalGradeIndex, &GradeCardsCommand::Ids> DeclareFields{};

  std::vector<EquipmentCardViewModel*> Cards(const StoryResolver& story) const {
    std::vector<EquipmentCardViewModel*> cards;
    for (const auto& card : EquipmentCardsOf(story)) {
      if (std::ranges::count(Ids, card->Type) > 0) cards.push_back(card.get());
    }
    return cards;
  }
  bool TryBlock(EquipmentCardViewModel& card, std::size_t counter) const {
    return card.TryBlock(static_cast<int>(counter), IntervalGradeIndex, static_cast<int>(Ids.size()));
  }
};

// Locks the cards that have reached the interval.
struct FetchGradeCardIntervalIndexCommandScriptable : GradeCardsCommand {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    std::size_t below = 0;
    for (EquipmentCardViewModel* card : Cards(story)) below += !TryBlock(*card, below);
    co_return;
  }
};

// Locks each as it gets there, and waits for the last.
struct AwaitGradeCardIntervalIndexCommandScriptable : GradeCardsCommand {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    std::vector<EquipmentCardViewModel*> awaited = Cards(story);
    std::erase_if(awaited, [](const auto* card) { return card->IsLockByTutorial.Value().LacksPower; });
    co_await WaitUntil([&] {
      std::erase_if(awaited, [&, left = awaited.size()](auto* card) { return TryBlock(*card, left); });
      return awaited.empty();
    });
  }
};

const Register<OpenInventoryCommandScriptable, HighlightInventoryCardCommandScriptable,
               BlockInventoryCardIntervalIndexCommandScriptable, ClearInventorySlotsCommand,
               InventoryCloseBtnStateCommandScriptable, SetAutoRunAnimationInventorySetCompleteCommandScriptable,
               InventoryDownPanelStateCommandScriptable, FetchGradeCardIntervalIndexCommandScriptable,
               AwaitGradeCardIntervalIndexCommandScriptable>
    classes;

}  // namespace
}  // namespace Zendrik::Game
