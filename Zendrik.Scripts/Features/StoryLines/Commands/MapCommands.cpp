#include "Engine/Frames/Time.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Map/Bases/BaseLabels.h"
#include "Zendrik.Scripts/Features/Map/Bases/BaseMarkers.h"
#include "Zendrik.Scripts/Features/Map/Locations/LocationInfo.h"
#include "Zendrik.Scripts/Features/Map/Locations/PinComponents.h"
#include "Zendrik.Scripts/Features/Map/LockGlobalMapPinsUtility.h"
#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapCutsceneController.h"
#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapState.h"
#include "Zendrik.Scripts/Features/Mining/MiningPopup.h"
#include "Zendrik.Scripts/Features/Mining/MiningRewards.h"
#include "Zendrik.Scripts/Features/Mining/MiningScreen.h"
#include "Zendrik.Scripts/Features/StoryLines/Commands/Awaiters.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

// The global map and its mine.
namespace Zendrik::Game {
namespace {

using MapCameraMode = GlobalMapCameraScenarioType;

AutoRewardMapScreenModel& MapScreen(const StoryResolver& story) {
  return story.Resolve<AutoRewardScreenViewModel>().Model();
}

bool IsOnMap(const StoryResolver& story) {
  return story.Resolve<GameStateMachineModel>().IsIn<GlobalMapState>();
}

// Pins take no tap under the lock, so the player is free to leave the map instead, or has left it already.
Awaiter<> WaitOnMap(const StoryResolver& story, std::function<bool()> hasTapped) {
  return WaitUntil([&story, hasTapped] { return hasTapped() || !IsOnMap(story); });
}

// Also that of the base.
template <bool IsEnabled>
struct CameraMovementCommand : StoryLineCommandScriptable {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    (co_await WaitRoot<BuilderSceneProvider>(story))->IsEnabledInput = IsEnabled;
    const Ref<GlobalMapSceneRoot> map = co_await WaitRoot<GlobalMapSceneProvider>(story);
    map->CameraSystem().CameraScenarioType = IsEnabled ? MapCameraMode::None : MapCameraMode::Block;
  }
};
struct CameraMovementDisableCommandScriptable : CameraMovementCommand<false> {};
struct CameraMovementEnableCommandScriptable : CameraMovementCommand<true> {};

struct SetGlobalMapCameraScenarioType : StoryLineCommandScriptable {
  MapCameraMode ScenarioType = MapCameraMode::None;
  static constexpr Members<&SetGlobalMapCameraScenarioType::ScenarioType> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Ref<GlobalMapSceneRoot> map = co_await WaitRoot<GlobalMapSceneProvider>(story);
    // What is set after the map was left would hold for the next visit.
    if (IsOnMap(story)) map->CameraSystem().CameraScenarioType = ScenarioType;
  }
};

struct SetInitialGlobalMapFocusCommandScriptable : InstantStoryCommand {
  GlobalMapFocus InitialFocus = GlobalMapFocus::Character;
  static constexpr Members<&SetInitialGlobalMapFocusCommandScriptable::InitialFocus> DeclareFields{};

  void Do(StoryResolver& story) override { story.Resolve<ClientData>().InitialGlobalMapFocus = InitialFocus; }
};

struct WaitGlobalMapReadyCommandScriptable : StoryLineCommandScriptable {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Ref<GlobalMapSceneRoot> map = co_await WaitRoot<GlobalMapSceneProvider>(story);
    co_await WaitUntil([&] { return !map || !map->IsAnimationPlaying(); });
  }
};

// Whoever leaves the map is spared what was to follow there.
struct AwaitGlobalMapCutsceneCommandScriptable : StoryLineCommandScriptable {
  MapCameraMode ScenarioType = MapCameraMode::LandingPins;
  float WaitTimeBeforeForceStart = 2;
  using Self = AwaitGlobalMapCutsceneCommandScriptable;
  static constexpr Members<&Self::ScenarioType, &Self::WaitTimeBeforeForceStart> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Ref<GlobalMapSceneRoot> map = co_await WaitRoot<GlobalMapSceneProvider>(story);
    bool isOver = false, hasBegun = false;
    Bindings heard;
    heard.Listen(map->AnimateCameraCutsceneCompleteTrigger,
                 [&](MapCameraMode type) { isOver |= type == ScenarioType; });
    const double due = Engine::Time::Now() + WaitTimeBeforeForceStart;
    co_await WaitUntil([&] {
      if (isOver || !map || !IsOnMap(story)) return true;
      hasBegun |= map->CameraSystem().CameraScenarioType == ScenarioType &&
                  (map->CameraSystem().IsCurrentProcess() || map->IsAnimationPlaying());
      // Only the map's own scope has it.
      auto* const controller = story.TryResolve<GlobalMapCutsceneController>();
      if (controller && Engine::Time::Now() >= due && !std::exchange(hasBegun, true)) {
        controller->ActivateCutsceneTrigger.Call(ScenarioType);
      }
      return false;
    });
    story.SkipsRestOfStep = !IsOnMap(story);
  }
};

struct GlobalMapCameraToCurrentBuilderCommandScriptable : StoryLineCommandScriptable {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Ref<GlobalMapSceneRoot> map = co_await WaitRoot<GlobalMapSceneProvider>(story);
    map->CameraSystem().CameraScenarioType = MapCameraMode::BuilderPins;
    map->UpdateBuilderPins(map->CurrentBuilderIndex(), false, false);
    co_await WaitUntil([&] { return !map || !map->IsAnimationPlaying(); });
  }
};

// The bases stay locked afterwards, and the chest away.
struct AwaitClickOnPinCommandScriptable : StoryLineCommandScriptable {
  std::string PinId;
  Vector2 CursorOffset, Margin, Shift;
  Ref<Engine::Sprite> MaskSprite;
  using Self = AwaitClickOnPinCommandScriptable;
  static constexpr Members<&Self::PinId, &Self::CursorOffset, &Self::Margin, &Self::Shift, &Self::MaskSprite>
      DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Ref<GlobalMapSceneRoot> map = co_await WaitRoot<GlobalMapSceneProvider>(story);
    const auto& pins = map->Holder->LandingPinsHolderMono->LandingPins;
    const auto pin = std::ranges::find_if(pins, [&](const auto& each) { return each->PinId == PinId; });
    if (pin == pins.end()) throw Framework::ArgumentError("Landing pin component for id - `" + PinId + "` not found");

    if (!IsOnMap(story)) co_return;
    auto& locks = story.Resolve<LockGlobalMapPinsUtility>();
    auto& hand = story.Resolve<StoryLineFistViewModel>();
    map->CameraSystem().CameraScenarioType = MapCameraMode::BuilderPins;
    MapScreen(story).ChestActive.SetValue(false);
    locks.LockBuilders({});
    locks.LockPins({});
    co_await ShowCursorInWorld(story, (*pin)->CameraFocusPosition(), CursorOffset);
    co_await ShowFrame(story, hand.CursorRect(), MaskSprite, Shift, Margin);
    locks.LockPins({PinId});
    const auto& info = story.Resolve<GlobalMapLocationInfoViewModel>();
    co_await WaitOnMap(story, [&] { return info.IsShown().Value(); });
    // It lies around the hand, which has to stay until it has faded.
    story.Resolve<TutorialFrameViewModel>().Hide([&hand] { hand.Hide(); });
    locks.UnlockPins();
    if (map) map->ResetCameraScenario();
  }
};

struct AwaitClickOnBuilderCommandScriptable : StoryLineCommandScriptable {
  std::string BuilderPinId;
  Vector2 CursorOffset;
  using Self = AwaitClickOnBuilderCommandScriptable;
  static constexpr Members<&Self::BuilderPinId, &Self::CursorOffset> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Ref<GlobalMapSceneRoot> map = co_await WaitRoot<GlobalMapSceneProvider>(story);
    const auto& labels = story.Resolve<GlobalMapBuildersPinsViewModel>();
    co_await WaitOnMap(story, [&] { return labels.IsReady.Value(); });
    if (!IsOnMap(story)) co_return;
    const auto label =
        std::ranges::find(labels.BuildersPins(), BuilderPinId, &GlobalMapBuilderWidgetViewModel::BuilderId);
    if (label == labels.BuildersPins().end()) {
      throw Framework::ArgumentError("Builder pin for Builder id - `" + BuilderPinId + "` not found");
    }
    const auto& markers = map->Holder->Pins;
    const auto marker =
        std::ranges::find_if(markers, [&](const auto& each) { return each->BuilderWidget->BuilderId == BuilderPinId; });
    if (marker == markers.end()) {
      throw Framework::ArgumentError("Builder pin component for Builder id - `" + BuilderPinId + "` not found");
    }

    auto& locks = story.Resolve<LockGlobalMapPinsUtility>();
    map->CameraSystem().CameraScenarioType = MapCameraMode::BuilderPins;
    locks.LockBuilders({BuilderPinId});
    locks.LockPins({});
    bool isClicked = false;
    Bindings heard;
    heard.Listen((*label)->SuccessClick, [&] { isClicked = true; });
    co_await ShowCursorInWorld(story, (*marker)->PinFocusPoint->Position(), CursorOffset);
    co_await WaitOnMap(story, [&] { return isClicked; });
    story.Resolve<StoryLineFistViewModel>().Hide();
    locks.UnlockBuilders();
    locks.UnlockPins();
    if (map) map->ResetCameraScenario();
  }
};

struct LockBuilderPinsCommandScriptable : InstantStoryCommand {
  bool Lock = false;
  static constexpr Members<&LockBuilderPinsCommandScriptable::Lock> DeclareFields{};

  void Do(StoryResolver& story) override {
    auto& locks = story.Resolve<LockGlobalMapPinsUtility>();
    Lock ? locks.LockBuilders({}) : locks.UnlockBuilders();
  }
};

struct PinClickStateCommandScriptable : InstantStoryCommand {
  bool CanClick = false;
  static constexpr Members<&PinClickStateCommandScriptable::CanClick> DeclareFields{};

  void Do(StoryResolver& story) override {
    auto& locks = story.Resolve<LockGlobalMapPinsUtility>();
    CanClick ? locks.UnlockPins() : locks.LockPins({});
  }
};

struct NewLocationPopupCloseBtnStateCommandScriptable : InstantStoryCommand {
  bool ShowCloseBtn = false;
  static constexpr Members<&NewLocationPopupCloseBtnStateCommandScriptable::ShowCloseBtn> DeclareFields{};

  void Do(StoryResolver& story) override {
    story.Resolve<GlobalMapLocationInfoViewModel>().ShowCloseBtn.SetValue(ShowCloseBtn);
  }
};

struct AfkChestStateCommandScriptable : InstantStoryCommand {
  bool ChestEnable = false;
  static constexpr Members<&AfkChestStateCommandScriptable::ChestEnable> DeclareFields{};

  void Do(StoryResolver& story) override { MapScreen(story).ChestActive.SetValue(ChestEnable); }
};

struct CloseBtnGlobalMapCommandScriptable : InstantStoryCommand {
  bool CloseBtnEnable = false;
  static constexpr Members<&CloseBtnGlobalMapCommandScriptable::CloseBtnEnable> DeclareFields{};

  void Do(StoryResolver& story) override { MapScreen(story).HideCloseBtn.SetValue(!CloseBtnEnable); }
};

struct GlobalMapBottomPanelStateCommandScriptable : StoryLineCommandScriptable {
  bool Show = false;
  static constexpr Members<&GlobalMapBottomPanelStateCommandScriptable::Show> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    // A new view comes with its panel, and the map may only now be opening.
    if (IsOnMap(story)) co_await story.Resolve<AutoRewardScreenViewModel>().CreateInstanceIfRequiredAsync();
    MapScreen(story).BottomPanelActive.SetValue(Show);
  }
};

// The popup has its view for as long as the map is shown.
struct OpenAutoFarmWindowCommandScriptable : StoryLineCommandScriptable {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    story.Resolve<AutoRewardScreenViewModel>().Show();
    auto& popup = story.Resolve<AutoRewardPopUpNViewModel>();
    co_await WaitUntil([&] { return popup.IsAttached.Value(); });
    if (!popup.IsShown().Value()) popup.Open();
  }
};

struct GlobalMapAutoRewardPopupCloseBtnStateCommandScriptable : StoryLineCommandScriptable {
  bool ShowCloseBtn = false;
  static constexpr Members<&GlobalMapAutoRewardPopupCloseBtnStateCommandScriptable::ShowCloseBtn> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    auto& popup = story.Resolve<AutoRewardPopUpNViewModel>();
    co_await WaitUntil([&] { return popup.IsAttached.Value(); });
    popup.IsActiveCloseBtnField.SetValue(ShowCloseBtn);
  }
};

struct SkipAfkTimeStoryLineCommandScriptable : InstantStoryCommand {
  void Do(StoryResolver& story) override {
    story.Resolve<AutoRewardPopUpNViewModel>().Close();
    story.Resolve<AutoRewardSkipTimeRewardController>().ExecuteAfkMiningAction<AutominingSkipTimeRewardStash>(
        "give_firts_afk_reward");
  }
};

const Register<
    CameraMovementDisableCommandScriptable, CameraMovementEnableCommandScriptable, SetGlobalMapCameraScenarioType,
    SetInitialGlobalMapFocusCommandScriptable, WaitGlobalMapReadyCommandScriptable,
    AwaitGlobalMapCutsceneCommandScriptable, GlobalMapCameraToCurrentBuilderCommandScriptable,
    AwaitClickOnPinCommandScriptable, AwaitClickOnBuilderCommandScriptable, LockBuilderPinsCommandScriptable,
    PinClickStateCommandScriptable, NewLocationPopupCloseBtnStateCommandScriptable, AfkChestStateCommandScriptable,
    CloseBtnGlobalMapCommandScriptable, GlobalMapBottomPanelStateCommandScriptable, OpenAutoFarmWindowCommandScriptable,
    GlobalMapAutoRewardPopupCloseBtnStateCommandScriptable, SkipAfkTimeStoryLineCommandScriptable>
    classes;

}  // namespace
}  // namespace Zendrik::Game
