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

// These commands of the story lines control the map and the mine. Two of them allow the player to tap only one place
// on the map.
namespace Zendrik::Game {
namespace {

using MapCameraMode = GlobalMapCameraScenarioType;

AutoRewardMapScreenModel& MapScreen(const StoryResolver& story) {
  return story.Resolve<AutoRewardScreenViewModel>().Model();
}

bool IsOnMap(const StoryResolver& story) {
  return story.Resolve<GameStateMachineModel>().IsIn<GlobalMapState>();
}

// The player can leave the map meanwhile, because the screen isn't locked.
Awaiter<> WaitOnMap(const StoryResolver& story, std::function<bool()> condition) {
  return WaitUntil([&story, condition] { return condition() || !IsOnMap(story); });
}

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
    // If the player has left the map, setting this now would have an effect on the next visit.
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

struct AwaitGlobalMapCutsceneCommandScriptable : StoryLineCommandScriptable {
  MapCameraMode ScenarioType = MapCameraMode::LandingPins;
  float WaitTimeBeforeForceStart = 2;
  using Self = AwaitGlobalMapCutsceneCommandScriptable;
  static constexpr Members<&Self::ScenarioType, &Self::WaitTimeBeforeForceStart> DeclareFields{};

  // Waits until the camera has played the cut scene ScenarioType on the map. This cut scene usually begins by itself.
  // If it doesn't within WaitTimeBeforeForceStart seconds, this command starts it.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Ref<GlobalMapSceneRoot> map = co_await WaitRoot<GlobalMapSceneProvider>(story);
    bool isOver = false;
    Bindings heard;
    heard.Listen(map->AnimateCameraCutsceneCompleteTrigger, [&](MapCameraMode type) {
      if (type == ScenarioType) isOver = true;
    });

    const double latestStart = Engine::Time::Now() + WaitTimeBeforeForceStart;
    bool hasBegun = false;
    const auto startIfLate = [&] {
      if (!hasBegun) hasBegun = IsPlaying(*map);
      const bool isLate = !hasBegun && Engine::Time::Now() >= latestStart;
      if (isLate) hasBegun = TryToStart(story);
    };

    co_await WaitUntil([&] {
      const bool hasLeftMap = !map || !IsOnMap(story);
      if (isOver || hasLeftMap) return true;
      startIfLate();
      return false;
    });

    // If the player has left the map, the other commands of this step are skipped, because they are about the map too.
    story.SkipsRestOfStep = !IsOnMap(story);
  }

  bool TryToStart(const StoryResolver& story) const {
    auto* const starter = story.TryResolve<GlobalMapCutsceneController>();
    if (!starter) return false;  // the map isn't ready for this yet
    starter->ActivateCutsceneTrigger.Call(ScenarioType);
    return true;
  }

  bool IsPlaying(const GlobalMapSceneRoot& map) const {
    const auto& camera = map.CameraSystem();
    return camera.CameraScenarioType == ScenarioType && (camera.IsCurrentProcess() || map.IsAnimationPlaying());
  }
};

struct GlobalMapCameraToCurrentBuilderCommandScriptable : StoryLineCommandScriptable {
  // Lets the camera of the map fly from the base that the player has finished last to the player's current base.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Ref<GlobalMapSceneRoot> map = co_await WaitRoot<GlobalMapSceneProvider>(story);
    map->CameraSystem().CameraScenarioType = MapCameraMode::BuilderPins;  // the player can't drag the map now

    // In spite of its name, CurrentBuilderIndex returns the base that the player has finished last.
    const int finishedBase = map->CurrentBuilderIndex();
    constexpr bool immediately = false;  // the camera flies from `finishedBase` to the next base
    constexpr bool addPlusOne = false;   // has no effect on a flight
    map->UpdateBuilderPins(finishedBase, immediately, addPlusOne);
    co_await WaitUntil([&] { return !map || !map->IsAnimationPlaying(); });
  }
};

struct AwaitClickOnPinCommandScriptable : StoryLineCommandScriptable {
  std::string PinId;
  Vector2 CursorOffset, Margin, Shift;
  Ref<Engine::Sprite> MaskSprite;
  using Self = AwaitClickOnPinCommandScriptable;
  static constexpr Members<&Self::PinId, &Self::CursorOffset, &Self::Margin, &Self::Shift, &Self::MaskSprite>
      DeclareFields{};

  // Points at the location with the id PinId on the map, and waits until the player has tapped it.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Ref<GlobalMapSceneRoot> map = co_await WaitRoot<GlobalMapSceneProvider>(story);
    const LandingPinViewComponent& marker = MarkerOfLocation(*map);
    if (!IsOnMap(story)) co_return;

    // Until the hand points at the location, nothing on the map can be tapped.
    auto& locks = story.Resolve<LockGlobalMapPinsUtility>();
    auto& hand = story.Resolve<StoryLineFistViewModel>();
    LockMap(story, *map, locks);
    co_await ShowCursorInWorld(story, marker.CameraFocusPosition(), CursorOffset);
    co_await ShowFrame(story, hand.CursorRect(), MaskSprite, Shift, Margin);

    // A tap on the location opens a window about it.
    locks.LockPins(/*allowed=*/{PinId});
    const auto& info = story.Resolve<GlobalMapLocationInfoViewModel>();
    co_await WaitOnMap(story, [&] { return info.IsShown().Value(); });

    // The frame is drawn around the hand, so the hand has to stay until the frame has faded out.
    story.Resolve<TutorialFrameViewModel>().Hide([&hand] { hand.Hide(); });
    locks.UnlockPins();
    if (map) map->ResetCameraScenario();  // the player can drag the map again, which LockMap has forbidden
  }

  // The code calls the marker of a location a landing pin.
  const LandingPinViewComponent& MarkerOfLocation(const GlobalMapSceneRoot& map) const {
    const auto& pins = map.Holder->LandingPinsHolderMono->LandingPins;
    const auto pin = std::ranges::find_if(pins, [&](const auto& each) { return each->PinId == PinId; });
    if (pin == pins.end()) throw Framework::ArgumentError("Landing pin component for id - `" + PinId + "` not found");
    return **pin;
  }

  // Keeps the player from dragging the map, and from tapping anything on it. The chest of the mine stays hidden and the
  // bases stay locked until a later command of the step changes that.
  static void LockMap(const StoryResolver& story, const GlobalMapSceneRoot& map, LockGlobalMapPinsUtility& locks) {
    map.CameraSystem().CameraScenarioType = MapCameraMode::BuilderPins;
    MapScreen(story).ChestActive.SetValue(false);
    locks.LockBuilders(/*allowed=*/{});
    locks.LockPins(/*allowed=*/{});
  }
};

struct AwaitClickOnBuilderCommandScriptable : StoryLineCommandScriptable {
  std::string BuilderPinId;
  Vector2 CursorOffset;
  using Self = AwaitClickOnBuilderCommandScriptable;
  static constexpr Members<&Self::BuilderPinId, &Self::CursorOffset> DeclareFields{};

  // Points at the base with the id BuilderPinId on the map, and waits until the player has tapped it.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Ref<GlobalMapSceneRoot> map = co_await WaitRoot<GlobalMapSceneProvider>(story);
    const auto& labels = story.Resolve<GlobalMapBuildersPinsViewModel>();
    co_await WaitOnMap(story, [&] { return labels.IsReady.Value(); });
    if (!IsOnMap(story)) co_return;

    // On the map, each base has a label, which reacts to the tap, and a marker, which says where the base is.
    GlobalMapBuilderWidgetViewModel& label = LabelOfBase(labels);
    const PinContainerBaseMono& marker = MarkerOfBase(*map);

    // Until the player has tapped this base, nothing else on the map can be tapped, and the map can't be dragged.
    auto& locks = story.Resolve<LockGlobalMapPinsUtility>();
    map->CameraSystem().CameraScenarioType = MapCameraMode::BuilderPins;
    locks.LockBuilders(/*allowed=*/{BuilderPinId});
    locks.LockPins(/*allowed=*/{});

    bool isClicked = false;
    Bindings heard;
    heard.Listen(label.SuccessClick, [&] { isClicked = true; });
    co_await ShowCursorInWorld(story, marker.PinFocusPoint->Position(), CursorOffset);
    co_await WaitOnMap(story, [&] { return isClicked; });

    story.Resolve<StoryLineFistViewModel>().Hide();  // the hand that points at the base
    locks.UnlockBuilders();
    locks.UnlockPins();
    if (map) map->ResetCameraScenario();  // the player can drag the map again
  }

  // On the map, each of the player's bases has a label. In the code, a base is also called a "builder", and its label a
  // "pin". BuilderPinId is the id of the base.
  GlobalMapBuilderWidgetViewModel& LabelOfBase(const GlobalMapBuildersPinsViewModel& labels) const {
    const auto label =
        std::ranges::find(labels.BuildersPins(), BuilderPinId, &GlobalMapBuilderWidgetViewModel::BuilderId);
    if (label == labels.BuildersPins().end()) {
      throw Framework::ArgumentError("Builder pin for Builder id - `" + BuilderPinId + "` not found");
    }
    return **label;
  }

  const PinContainerBaseMono& MarkerOfBase(const GlobalMapSceneRoot& map) const {
    const auto& markers = map.Holder->Pins;
    const auto marker =
        std::ranges::find_if(markers, [&](const auto& each) { return each->BuilderWidget->BuilderId == BuilderPinId; });
    if (marker == markers.end()) {
      throw Framework::ArgumentError("Builder pin component for Builder id - `" + BuilderPinId + "` not found");
    }
    return **marker;
  }
};

struct LockBuilderPinsCommandScriptable : InstantStoryCommand {
  bool Lock = false;
  static constexpr Members<&LockBuilderPinsCommandScriptable::Lock> DeclareFields{};

  // Decides whether the player can tap the bases on the map, which the code calls builders.
  void Do(StoryResolver& story) override {
    auto& locks = story.Resolve<LockGlobalMapPinsUtility>();
    if (Lock) {
      locks.LockBuilders(/*allowed=*/{});
    } else {
      locks.UnlockBuilders();
    }
  }
};

struct PinClickStateCommandScriptable : InstantStoryCommand {
  bool CanClick = false;
  static constexpr Members<&PinClickStateCommandScriptable::CanClick> DeclareFields{};

  // Decides whether the player can tap the locations on the map, which the code calls pins.
  void Do(StoryResolver& story) override {
    auto& locks = story.Resolve<LockGlobalMapPinsUtility>();
    if (CanClick) {
      locks.UnlockPins();
    } else {
      locks.LockPins(/*allowed=*/{});
    }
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
    // As soon as the map's screen has been loaded, it shows the bottom panel. This command must come after that.
    if (IsOnMap(story)) co_await story.Resolve<AutoRewardScreenViewModel>().CreateInstanceIfRequiredAsync();
    MapScreen(story).BottomPanelActive.SetValue(Show);
  }
};

struct OpenAutoFarmWindowCommandScriptable : StoryLineCommandScriptable {
  // Opens the screen of the map, and the window of the mine in it.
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
  // Gives the player the first reward of the mine, without having to wait for it.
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
