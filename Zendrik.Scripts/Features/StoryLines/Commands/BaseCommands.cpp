#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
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

// The base with its screen and its camera, and the workshop.
namespace Zendrik::Game {
namespace {

bool IsBaseBusy(const BuilderSceneRoot& base) {
  return base.Animations->NeedWait() || base.WaitRewardProcess.IsWaitProcess();
}

bool IsBaseReady(const StoryResolver& story) {
  const auto& states = story.Resolve<GameStateMachineModel>();
  if (!states.IsIn<BuilderState>() || states.IsSwitchingState() || !states.State()->IsActivatablesCompleted())
    return false;
  const BuilderSceneRoot* const base = story.Resolve<BuilderSceneProvider>().Root();
  return base && !IsBaseBusy(*base);
}

struct WaitBuilderReadyCommandScriptable : StoryLineCommandScriptable {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    co_await WaitUntil([&] { return IsBaseReady(story); });
  }
};

struct TakeBaseCommandScriptable : StoryLineCommandScriptable {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    co_await TakePlace(story,
                       [&] { return IsBaseReady(story) && ShowsNoScreen(story, PopupTriggerEvent::BuilderIdle); });
  }

  bool EndsWithOtherRuns() const override { return false; }
};

struct CloseBuilderUICommandScriptable : StoryLineCommandScriptable {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    (co_await WaitForPresenterWithViewInstance<BuilderScreenUIPresenter>(story))->HideView(false);
  }
};

// The cards follow once their clips have played.
void SetBuilderScreen(BuilderScreenUIPresenter& screen, bool showsClose, bool showsCards, bool useAnimation) {
  showsClose ? screen.ShowCloseButton() : screen.HideCloseButton();
  screen.BuildingCards.CardsAnimation.Enqueue<ActionScenario>(
      [=, &screen] {
        constexpr auto high = CardCommandPriority::High;
        showsCards ? screen.ForceShowCards(useAnimation, {}, high) : screen.ForceHideCards(useAnimation, {}, high);
      },
      true);
}

struct ShowBuilderScreenBuilderCommandScriptable : StoryLineCommandScriptable {
  bool HideCloseBtn = false, HideCards = false, UseAnimationCards = true;
  using Self = ShowBuilderScreenBuilderCommandScriptable;
  static constexpr Members<&Self::HideCloseBtn, &Self::HideCards, &Self::UseAnimationCards> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    co_await WaitRoot<BuilderSceneProvider>(story);
    auto& screen = story.Resolve<BuilderScreenUIPresenter>();
    if (!screen.ViewIsShowed().Value()) screen.ShowView();
    co_await WaitUntil([&] { return !screen.IsShowPending(); });
    SetBuilderScreen(screen, !HideCloseBtn, !HideCards, UseAnimationCards);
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
  std::string CardId;  // the building that stays usable; without one, all do
  int WaitCardsAmount = 0;
  using Self = HighlightBuilderCardCommandScriptable;
  static constexpr Members<&Self::CardId, &Self::WaitCardsAmount> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& cards = story.Resolve<BuilderScreenUIPresenter>().BuildingCards.Cards();
    co_await WaitUntil([&] { return std::ssize(cards) >= WaitCardsAmount; });
    for (BuildingCardUIPresenter* card : cards) {
      card->SetIsLockByTutorial(!CardId.empty() && card->Building()->Description.Id() != CardId);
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

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const auto& states = story.Resolve<GameStateMachineModel>();
    co_await WaitUntil([&] { return states.IsIn<BuilderState>(); });
    const Ref<BuilderSceneRoot> base = co_await WaitRoot<BuilderSceneProvider>(story);
    const Ref<CutSceneControllerMono> cutScene =
        base->StoryCutScenesMono ? base->StoryCutScenesMono->TryGet(Index) : nullptr;
    if (!cutScene) throw Framework::ArgumentError("The base has no cut scene " + std::to_string(Index));
    const auto start = [base, cutScene, immediately = Immediately]() -> IProcessableObject* {
      base->IsCutSceneActive = true;
      cutScene->SetStartCutScene(immediately);
      if (!cutScene->CutSceneStarted()) cutScene->StartCutScene();
      return cutScene.Get();
    };
    if (Immediately) {
      start();
    } else {
      base->Animations->Enqueue<ProcessableObjectScenario>(start, true);
      co_await WaitUntil([&] { return !base || base->Animations->IsComplete(); });
    }
    if (base) base->IsCutSceneActive = false;
  }
};

// The state of the base can't have its scene changed under it. It loads the right one on its way in.
Awaiter<> EnterBaseAnew(ZendrikStateMachine& machine) {
  co_await machine.SwitchToEmptyAsync(true);
  co_await machine.SwitchToBuilder();
}

struct AwaitNextBuilderCommandScriptable : StoryLineCommandScriptable {
  int AwaitBuilderIndex = 0;
  static constexpr Members<&AwaitNextBuilderCommandScriptable::AwaitBuilderIndex> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    // Out of the tick of a scope that may end here.
    co_await Engine::NextFrame();
    auto& scene = story.Resolve<BuilderSceneProvider>();
    const Shared::BuilderDescription* const loaded = scene.Root() ? scene.Root()->BuilderDescription : nullptr;
    // The last base stays, or whoever waits for a base would wait for ever.
    if (!loaded || loaded->Index() == AwaitBuilderIndex || loaded->NextBuilderAction.empty()) co_return;
    story.Make(loaded->NextBuilderAction);
    story.Resolve<NextBuilderDescriptionContext>().SetStoryLineContext();
    auto& machine = story.Resolve<ZendrikStateMachine>();
    Forget(machine.StateMachineModel().IsIn<BuilderState>() ? EnterBaseAnew(machine) : scene.ReloadBuilder());
  }
};

// Moves the camera once the base has settled, and waits until it stands again.
struct BaseCameraCommand : StoryLineCommandScriptable {
  virtual void Move(StoryResolver& story, BuilderSceneRoot& base) const = 0;

  Awaiter<> ExecuteInternal(StoryResolver& story) final {
    const Ref<BuilderSceneRoot> base = co_await WaitRoot<BuilderSceneProvider>(story);
    co_await WaitUntil([&] { return !base || (!IsBaseBusy(*base) && !base->CameraSystem->IsCurrentProcess()); });
    if (!base) co_return;
    Move(story, *base);
    // The camera takes the move up at its next tick.
    co_await Engine::NextFrame();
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

// At the latest, it ends with the workshop.
struct AwaitWeaponConstructionCompleteCommandScriptable : StoryLineCommandScriptable {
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
