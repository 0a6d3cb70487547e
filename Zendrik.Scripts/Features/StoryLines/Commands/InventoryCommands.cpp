#include "Engine/Log/Logger.h"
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

  // Opens or closes the inventory's screen, as Action says.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    co_await WaitRoot<InventorySceneProvider>(story);
    auto& screen = story.Resolve<InventoryViewModel>();
    const bool shouldBeOpen = Action == WindowAction::Open;
    if (screen.IsShown().Value() == shouldBeOpen) co_return;

    if (!shouldBeOpen) {
      screen.Close();
      co_return;
    }
    screen.Open();

    // The log also says whether the tutorial has locked the screen: the player can then press only a few elements.
    const bool isScreenLocked = UiBlockController::Instance().IsActive();
    Engine::Logger::Log(std::string("Open Inventory UI BLOCK ") + (isScreenLocked ? "True" : "False"));
  }
};

struct HighlightInventoryCardCommandScriptable : InstantStoryCommand {
  std::vector<std::string> LockSlots;
  static constexpr Members<&HighlightInventoryCardCommandScriptable::LockSlots> DeclareFields{};

  void Do(StoryResolver& story) override {
    for (const auto& card : EquipmentCardsOf(story)) {
      const bool isLocked = std::ranges::count(LockSlots, card->Type) > 0;
      card->IsLockByTutorial.SetValue({isLocked, false});  // the card says that the tutorial has locked it
    }
  }
};

struct BlockInventoryCardIntervalIndexCommandScriptable : InstantStoryCommand {
  int IntervalGradeIndex = 0;
  static constexpr Members<&BlockInventoryCardIntervalIndexCommandScriptable::IntervalGradeIndex> DeclareFields{};

  // After some upgrades, a piece of equipment gets a new look. Locks the cards of all pieces that already have the look
  // with the number IntervalGradeIndex, so that the player upgrades the others.
  void Do(StoryResolver& story) override {
    for (const auto& card : EquipmentCardsOf(story)) {
      card->TryBlock(/*counter=*/1, IntervalGradeIndex, /*lockIdsLength=*/1);
    }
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

// These commands lock the card of each piece of equipment that has the look IntervalGradeIndex, so that the player
// upgrades the others first.
struct GradeCardsCommand : StoryLineCommandScriptable {
  int IntervalGradeIndex = 0;
  std::vector<std::string> Ids{"equipment_legs", "equipment_hat", "equipment_boots", "equipment_torso",
                               "equipment_backpack"};
  static constexpr Members<&GradeCardsCommand::IntervalGradeIndex, &GradeCardsCommand::Ids> DeclareFields{};

  // Returns the cards of the kinds of equipment that Ids names, such as "equipment_hat".
  std::vector<EquipmentCardViewModel*> Cards(const StoryResolver& story) const {
    std::vector<EquipmentCardViewModel*> cards;
    for (const auto& card : EquipmentCardsOf(story)) {
      if (std::ranges::count(Ids, card->Type) > 0) cards.push_back(card.get());
    }
    return cards;
  }
  // If the piece of equipment on this card has the look IntervalGradeIndex, locks the card and returns true.
  // `hasWaited` says whether the command has waited for this look.
  bool LockIfReached(EquipmentCardViewModel& card, bool hasWaited) const {
    const int piecesWaitedFor = hasWaited ? 1 : 0;
    return card.TryBlock(piecesWaitedFor, IntervalGradeIndex, static_cast<int>(Ids.size()));
  }
  // TryBlock sets LacksPower.
  static bool HasBeenLocked(const EquipmentCardViewModel* card) { return card->IsLockByTutorial.Value().LacksPower; }
};

struct FetchGradeCardIntervalIndexCommandScriptable : GradeCardsCommand {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    for (EquipmentCardViewModel* card : Cards(story)) LockIfReached(*card, /*hasWaited=*/false);
    co_return;
  }
};

struct AwaitGradeCardIntervalIndexCommandScriptable : GradeCardsCommand {
  // After some upgrades, a piece of equipment gets a new look. Waits until each piece in Ids has the look with the
  // number IntervalGradeIndex. As soon as a piece has it, locks its card, so that the player upgrades the others.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    // Earlier in the same step, FetchGradeCardIntervalIndexCommandScriptable has locked the cards of all pieces that
    // already had this look. Wait only for the others.
    std::vector<EquipmentCardViewModel*> awaited = Cards(story);
    std::erase_if(awaited, HasBeenLocked);

    // `hasWaited` only decides what a locked card says.
    const auto lockIfReached = [this](auto* card) { return LockIfReached(*card, /*hasWaited=*/true); };
    co_await WaitUntil([&] {
      std::erase_if(awaited, lockIfReached);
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
