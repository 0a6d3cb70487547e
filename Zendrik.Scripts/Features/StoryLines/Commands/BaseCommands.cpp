#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuilderSceneCardsModel.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuildingCards.h"
#include "Zendrik.Scripts/Features/Base/Scene/CutScenes.h"
#include "Zendrik.Scripts/Features/Base/Screen/BuilderScreen.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Base/States/NextBuilderDescriptionContext.h"
#include "Zendrik.Scripts/Features/Base/States/StoryScenarioState.h"
#include "Zendrik.Scripts/Features/Base/Workshop/WeaponScreen.h"
#include "Zendrik.Scripts/Features/StoryLines/Commands/Awaiters.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/World/Scenarios/ScenarioWrappers.h"

// These commands of the story lines control the base and the workshop.
namespace Zendrik::Game {
namespace {

// Returns true while the base shows something, such as the result of a construction.
bool IsBaseBusy(const BuilderSceneRoot& base) {
  return base.Animations->NeedWait() || base.WaitRewardProcess.IsWaitProcess();
}

// Returns whether the player is in the base, and nothing is going on there.
bool IsBaseReady(const StoryResolver& story) {
  const auto& states = story.Resolve<GameStateMachineModel>();
  // IsActivatablesCompleted is true as soon as everything that works in the base has started.
  const bool isInBase =
      states.IsIn<BuilderState>() && !states.IsSwitchingState() && states.State()->IsActivatablesCompleted();
  if (!isInBase) return false;
  const BuilderSceneRoot* const base = story.Resolve<BuilderSceneProvider>().Root();
  return base && !IsBaseBusy(*base);
}

struct WaitBuilderReadyCommandScriptable : StoryLineCommandScriptable {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    co_await WaitUntil([&] { return IsBaseReady(story); });
  }
};

struct TakeBaseCommandScriptable : StoryLineCommandScriptable {
  // Begins a lesson in the base: waits until nothing else happens there, and locks the screen.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    co_await TakePlace(story,
                       [&] { return IsBaseReady(story) && ShowsNoScreen(story, PopupTriggerEvent::BuilderIdle); });
  }

  bool EndsWithOtherRuns() const override { return false; }
};

struct CloseBuilderUICommandScriptable : StoryLineCommandScriptable {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    BuilderScreenUIPresenter* const screen = co_await WaitForPresenterWithViewInstance<BuilderScreenUIPresenter>(story);
    screen->HideView(/*useAnimation=*/false);
  }
};

// By this, a lesson in the base decides whether the player can close the base's screen, and whether they see the cards
// with which they build. If the cards are playing clips, they are shown or hidden only after these.
void SetBuilderScreen(BuilderScreenUIPresenter& screen, bool showsClose, bool showsCards, bool useAnimation) {
  if (showsClose) {
    screen.ShowCloseButton();
  } else {
    screen.HideCloseButton();
  }

  const auto setCards = [=, &screen] {
    // Other parts of the game may show or hide the cards in the same frame. What the lesson wants comes first.
    constexpr auto high = CardCommandPriority::High;
    if (showsCards) {
      screen.ForceShowCards(useAnimation, /*finishCallback=*/{}, high);
    } else {
      screen.ForceHideCards(useAnimation, /*finishCallback=*/{}, high);
    }
  };
  screen.BuildingCards.CardsAnimation.Enqueue<ActionScenario>(setCards, /*needWait=*/true);
}

struct ShowBuilderScreenBuilderCommandScriptable : StoryLineCommandScriptable {
  bool HideCloseBtn = false, HideCards = false, UseAnimationCards = true;
  using Self = ShowBuilderScreenBuilderCommandScriptable;
  static constexpr Members<&Self::HideCloseBtn, &Self::HideCards, &Self::UseAnimationCards> DeclareFields{};

  // Opens the base's screen.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    co_await WaitRoot<BuilderSceneProvider>(story);
    auto& screen = story.Resolve<BuilderScreenUIPresenter>();
    if (!screen.ViewIsShowed().Value()) screen.ShowView();
    co_await WaitUntil([&] { return !screen.IsShowPending(); });
    SetBuilderScreen(screen, !HideCloseBtn, !HideCards, UseAnimationCards);

    // This keeps the cards hidden if the player leaves the base and comes back. Another command sets it to false again.
    story.Resolve<ClientData>().StoryLinesData.DoNotShowCardsInBuilder.SetValue(HideCards);
  }
};

struct SetBuilderUIDefaultStates : StoryLineCommandScriptable {
  bool CloseButtonDefaultState = false, CardsDefaultState = false, UseAnimationCards = true;
  bool LockCardsImmediately = false, OnlyLockCards = false;
  using Self = SetBuilderUIDefaultStates;
  static constexpr Members<&Self::CloseButtonDefaultState, &Self::CardsDefaultState, &Self::UseAnimationCards,
                           &Self::LockCardsImmediately, &Self::OnlyLockCards>
      DeclareFields{};

  // Shows or hides the button that closes the base's screen, and the cards of the buildings. LockCardsImmediately keeps
  // the cards hidden until another command sets it to false.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    auto* const screen = co_await WaitForPresenterWithViewInstance<BuilderScreenUIPresenter>(story);
    if (!OnlyLockCards) SetBuilderScreen(*screen, CloseButtonDefaultState, CardsDefaultState, UseAnimationCards);
    story.Resolve<ClientData>().StoryLinesData.LockCardsImmediately.SetValue(LockCardsImmediately);
  }
};

struct BuilderCardsVisibilityCommandScriptable : InstantStoryCommand {
  bool HideCards = false;
  static constexpr Members<&BuilderCardsVisibilityCommandScriptable::HideCards> DeclareFields{};

  void Do(StoryResolver& story) override {
    story.Resolve<ClientData>().StoryLinesData.DoNotShowCardsInBuilder.SetValue(HideCards);
  }
};

struct HighlightBuilderCardCommandScriptable : StoryLineCommandScriptable {
  std::string CardId;  // the building that can still be chosen; if it is empty, all can
  int WaitCardsAmount = 0;
  using Self = HighlightBuilderCardCommandScriptable;
  static constexpr Members<&Self::CardId, &Self::WaitCardsAmount> DeclareFields{};

  // Locks all cards except for that of the building CardId, so that the player chooses this building.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& cards = story.Resolve<BuilderScreenUIPresenter>().BuildingCards.Cards();
    co_await WaitUntil([&] { return std::ssize(cards) >= WaitCardsAmount; });
    for (BuildingCardUIPresenter* card : cards) {
      const bool isLocked = !CardId.empty() && card->Building()->Description.Id() != CardId;
      card->SetIsLockByTutorial(isLocked);
    }
  }
};

struct BuilderCutSceneCommandScriptable : StoryLineCommandScriptable, IBuilderCutSceneCommand {
  int Index = 0;
  bool Immediately = false;
  using Self = BuilderCutSceneCommandScriptable;
  static void DeclareFields(Framework::Fields<Self> fields) {
    fields("CutSceneIndex", &Self::Index);
    fields("Immediately", &Self::Immediately);
  }

  int CutSceneIndex() const override { return Index; }

  // Plays a cut scene in the base, and waits for its end. If Immediately is true, the base looks at once as it does
  // afterwards.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& states = story.Resolve<GameStateMachineModel>();
    co_await WaitUntil([&] { return states.IsIn<BuilderState>(); });
    const Ref<BuilderSceneRoot> base = co_await WaitRoot<BuilderSceneProvider>(story);
    const Ref<CutSceneControllerMono> cutScene =
        base->StoryCutScenesMono ? base->StoryCutScenesMono->TryGet(Index) : nullptr;
    if (!cutScene) throw Framework::ArgumentError("The base has no cut scene " + std::to_string(Index));

    if (Immediately) {
      Start(*base, *cutScene, /*immediately=*/true);
    } else {
      // `Animations` is the queue of everything that the base has to show. When the cut scene's turn comes, the queue
      // calls `play`, and waits until the returned cut scene is over.
      const auto play = [base, cutScene]() -> IProcessableObject* {
        Start(*base, *cutScene, /*immediately=*/false);
        return cutScene.Get();
      };
      base->Animations->Enqueue<ProcessableObjectScenario>(play, /*needWait=*/true);
      co_await WaitUntil([&] { return !base || base->Animations->IsComplete(); });
    }
    if (base) base->IsCutSceneActive = false;
  }

  // If `immediately` is true, only the end of the cut scene is shown.
  static void Start(BuilderSceneRoot& base, CutSceneControllerMono& cutScene, bool immediately) {
    base.IsCutSceneActive = true;  // until the cut scene is over, the player isn't led to the next base
    cutScene.StartByStory(immediately);
  }
};

// The scene of a base can't be exchanged while the player is in it. So the game leaves the base and enters it again,
// which loads the right scene.
Awaiter<> EnterBaseAgain(ZendrikStateMachine& machine) {
  co_await machine.SwitchToEmptyAsync(/*clearPrevious=*/true);
  co_await machine.SwitchToBuilder();
}

struct AwaitNextBuilderCommandScriptable : StoryLineCommandScriptable {
  int AwaitBuilderIndex = 0;
  static constexpr Members<&AwaitNextBuilderCommandScriptable::AwaitBuilderIndex> DeclareFields{};

  // The player has finished a base, and the story goes on in the next one, which has the number AwaitBuilderIndex.
  // Gives the player this base, and loads it in place of the old one.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    // This function may have been called by an object that is destroyed together with the old base.
    co_await Engine::NextFrame();
    auto& scene = story.Resolve<BuilderSceneProvider>();
    const Shared::BuilderDescription* const loaded = scene.Root() ? scene.Root()->BuilderDescription : nullptr;
    if (!loaded) co_return;
    const bool isNextBaseLoaded = loaded->Index() == AwaitBuilderIndex;
    const bool hasNextBase = !loaded->NextBuilderAction.empty();
    if (isNextBaseLoaded || !hasNextBase) co_return;

    story.Make(loaded->NextBuilderAction);  // gives the player the next base
    LoadNextBase(story, scene);
  }

  static void LoadNextBase(const StoryResolver& story, BuilderSceneProvider& scene) {
    // Without this, the game might open a damaged base, to let the player repair it.
    story.Resolve<NextBuilderDescriptionContext>().SetStoryLineContext();

    auto& machine = story.Resolve<ZendrikStateMachine>();
    const bool isPlayerInOldBase = machine.StateMachineModel().IsIn<BuilderState>();
    if (isPlayerInOldBase) {
      Forget(EnterBaseAgain(machine));  // takes the player out of the old base, and into the next one
    } else {
      Forget(scene.ReloadBuilder());  // only loads the next base; the player goes there later
    }
  }
};

struct BaseCameraCommand : StoryLineCommandScriptable {
  virtual void Move(StoryResolver& story, BuilderSceneRoot& base) const = 0;

  // Moves the camera of the base, and waits until it has arrived.
  Awaiter<> ExecuteInternal(StoryResolver& story) final {
    const Ref<BuilderSceneRoot> base = co_await WaitRoot<BuilderSceneProvider>(story);
    // The base may be showing something else, such as a finished building, and may be waiting for the camera.
    co_await WaitUntil([&] {
      const bool isSomethingShown = base && (IsBaseBusy(*base) || base->CameraSystem->IsCurrentProcess());
      return !isSomethingShown;
    });
    if (!base) co_return;  // the player has left the base

    Move(story, *base);
    co_await Engine::NextFrame();  // the camera begins to move only in the next frame

    // CameraStateMachine tells when the camera stands still. CameraSystem only tells when the base needn't wait for it
    // any longer, which is a little earlier.
    co_await Engine::Until([&] { return !base || !base->CameraStateMachine->IsCurrentProcess(); });
  }
};

struct CameraFocusNextBuilderCommandScriptable : BaseCameraCommand {
  void Move(StoryResolver& story, BuilderSceneRoot& base) const override {
    story.Resolve<BuilderSceneCardsModel>().FocusToNextBuilding(base);
  }
};

struct CameraFocusPointCommandScriptable : BaseCameraCommand {
  int FocusPointIndex = 0;
  static constexpr Members<&CameraFocusPointCommandScriptable::FocusPointIndex> DeclareFields{};

  // Moves the camera to one of the places that the scene of the base has marked for its story.
  void Move(StoryResolver&, BuilderSceneRoot& base) const override {
    const auto* const point =
        base.StoryFocusPointsMono ? base.StoryFocusPointsMono->GetFocusPoint(FocusPointIndex) : nullptr;
    if (!point) throw Framework::ArgumentError("The base has no focus point " + std::to_string(FocusPointIndex));
    base.SetStoryFocusPoint(*point);
  }
};

struct CameraScenarioCommandScriptable : StoryLineCommandScriptable {
  ParallelScenarioWrapper Animation;
  static constexpr Members<&CameraScenarioCommandScriptable::Animation> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Ref<BuilderSceneRoot> base = co_await WaitRoot<BuilderSceneProvider>(story);
    base->Animations->Enqueue(Animation.Create());
    base->Animations->EvaluateTick();
    co_await WaitUntil([&] { return !base || !base->Animations->NeedWait(); });
  }
};

struct ShowWeaponUpgradeScreenCommandScriptable : StoryLineCommandScriptable {
  bool HideCloseBtn = false;
  static constexpr Members<&ShowWeaponUpgradeScreenCommandScriptable::HideCloseBtn> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    auto& screen = story.Resolve<WeaponScreenUIPresenter>();
    if (!screen.ViewIsShowed().Value()) screen.ShowView();
    co_await WaitUntil([&] { return !screen.IsShowPending(); });
    screen.SetCloseButtonActive(!HideCloseBtn);
  }
};

struct AwaitWeaponConstructionCompleteCommandScriptable : StoryLineCommandScriptable {
  // When a weapon is finished, the workshop shows a bar that fills. Waits until it is full, or until the player leaves
  // the workshop.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& states = story.Resolve<GameStateMachineModel>();
    const auto* const screen = co_await WaitForPresenterWithViewInstance<WeaponScreenUIPresenter>(story);
    co_await WaitUntil([&] { return screen->IsCurrentProcess() || !states.IsIn<EquipState>(); });
    co_await WaitUntil([&] { return !screen->IsCurrentProcess(); });
  }
};

const Register<
    WaitBuilderReadyCommandScriptable, TakeBaseCommandScriptable, CloseBuilderUICommandScriptable,
    ShowBuilderScreenBuilderCommandScriptable, SetBuilderUIDefaultStates, BuilderCardsVisibilityCommandScriptable,
    HighlightBuilderCardCommandScriptable, BuilderCutSceneCommandScriptable, AwaitNextBuilderCommandScriptable,
    CameraFocusNextBuilderCommandScriptable, CameraFocusPointCommandScriptable, CameraScenarioCommandScriptable,
    ShowWeaponUpgradeScreenCommandScriptable, AwaitWeaponConstructionCompleteCommandScriptable>
    classes;

}  // namespace
}  // namespace Zendrik::Game
