#include <fmt/format.h>

#include "Engine/Frames/Waits.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Heists/HeistData.h"
#include "Orvane.Local.Shared/Heists/HeistDescription.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Messages/RaidMessages.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarImage.h"
#include "Zendrik.Scripts/Features/Base/Intruders/HeistCharacter.h"
#include "Zendrik.Scripts/Features/Heists/HeistScreen.h"
#include "Zendrik.Scripts/Features/LiveEvents/Heist/HeistTarget.h"
#include "Zendrik.Scripts/Features/Raids/AttackStates.h"
#include "Zendrik.Scripts/Features/Raids/OutgoingAttack.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"

namespace Zendrik::Game {

// A camera system for the clip in which the player's character arrives at the vault. The clip moves an object
// (CameraRoot), and the camera follows this object.
class HeistCameraSystem final : public ICameraPositionContext, public Engine::ILateTickable {
 public:
  Ref<Engine::Object> CameraRoot;

  bool IsLoaded() const override { return static_cast<bool>(CameraRoot); }
  Vector3 CameraPosition() const override { return CameraRoot->Position(); }
  Engine::Rotation CameraRotation() const override { return CameraRoot->Rotation(); }

  void LateTick() override {
    if (CameraRoot) CameraPointUpdated.Raise(*this);
  }
};

// The base class decides when a heist begins, and leads back to the board afterwards.
class OutgoingHeistController final : public OutgoingAttackController {
 public:
  OutgoingHeistController(Engine::Scope& scope, HeistSceneProvider& scene, HeistScreenPresenter& screen,
                          HeistCameraSystem& cameraSystem, CommandManagerModel& commands, CameraObject& camera,
                          AudioManager& audio)
      : OutgoingAttackController(scope, scene),
        _scene(scene),
        _screen(screen),
        _cameraSystem(cameraSystem),
        _commands(commands),
        _camera(camera),
        _audio(audio),
        _points(User.GetCounter("heist_availability_points")) {}

  void Dispose() override {
    Unbind();
    OutgoingAttackController::Dispose();
  }

 private:
  // Returns the action that gives the player the loot of this kind of heist.
  const Shared::ActionDescription& ActionOf(const Shared::HeistDescription& kind) const {
    return User.Metadata().Actions.Get(kind.ActionId);
  }

  // The rules give the player one point for each heist.
  bool IsDue() const override { return _points.Amount() > 0; }

  Awaiter<bool> Enter() override {
    _holdsSounds = true;  // at the end of the heist, Unbind releases these sounds
    co_await _audio.Preload(_audio.References.HeistAudioDescription);

    const Shared::HeistDescription* const kind = PossibleHeist();
    if (!kind) co_return false;

    // The server chooses whom the player robs, usually long before the heist begins.
    if (!HasHeistTarget(User)) {
      co_await AskServer([this] { return _commands.Send<Shared::SetHeistUserDataRequest>(); },
                         [this] { return HasHeistTarget(User); });
      if (!HasHeistTarget(User)) co_return false;
    }

    PreloadAvatar(User.ReadOnly().HeistUser.UserInfoData.Avatar.Value().value_or(""));
    co_await LoadScene();
    if (!_scene.Root()) co_return false;
    const bool hasScreen = co_await _screen.CreateInstanceIfRequiredAsync(ScreenOf(*kind));
    if (!hasScreen) co_return false;

    co_await _screen.Init(CreateModel(*kind));
    co_await Machine.SwitchToHeist();
    ShowArrival(*kind);
    co_return true;
  }

  // The rules have already chosen what kind of heist this is.
  const Shared::HeistDescription* PossibleHeist() const {
    const Shared::HeistDescription* const kind = User.HeistData().Description.Value();
    const bool isPossible = kind && ActionOf(*kind).Check(User).IsRight();
    return isPossible ? kind : nullptr;
  }

  // Shows how the player's character breaks into the target's base. The screen opens when it has reached the vault.
  void ShowArrival(const Shared::HeistDescription& kind) {
    BuilderSceneRoot& base = *_scene.Root();
    base.PrepareCharacters(_camera);
    base.SetHeist(User);  // User is the player, whose data also says whom they rob and what the target has built
    LightForIntruder(base, User);
    _cameraSystem.CameraRoot = base.HeistCharacterHolder->CameraRoot;
    _camera.AttachSystem(&_cameraSystem);
    _audio.Play(AudioGroupType::Heist, _audio.References.HeistAudioDescription.CutsceneSound);

    // The player gets the loot as soon as three cards match, even if the game is closed before they collect it.
    _bindings.Listen(_screen.MatchCompleted, [this, &kind] { End(ActionOf(kind)); });
    _bindings.Listen(_screen.Collected, [this] { Leave(); });
    _bindings.StartTask(ShowScreenAtTheLoot(*base.HeistCharacterHolder->CharacterProvider));
  }

  // During the mega heist event, only a small heist looks as usual. All others look mega, so that the screen doesn't
  // give away how much there is to win.
  const char* ScreenOf(const Shared::HeistDescription& kind) const {
    const bool looksMega = kind.Id() == "mega" || (kind.Id() != "small" && User.GetEvent(MegaHeistEventId).IsActive());
    return looksMega ? "MegaHeistScreenViewUIContainer" : "HeistScreenViewUIContainer";
  }

  // The model's Id is different for each heist, because the cells that the player has opened are stored under it.
  HeistModel CreateModel(const Shared::HeistDescription& kind) const {
    HeistModel model{.Id = fmt::format("{}/{}", User.PublicId().Value(), User.GetCounter("heists_ended").Amount()),
                     .Target = DescribeTarget(User.ReadOnly().HeistUser.UserInfoData),
                     .AwardItemId = kind.Id(),
                     .Clicks = static_cast<int>(User.HeistData().Clicks.Value()),
                     .IsDevastated = User.HeistData().Devastated.Value(),
                     .HeistRewardAmounts = {}};

    // The screen also shows what the other kinds of heists would bring.
    for (const Shared::HeistDescription& eachKind : User.Metadata().Heists) {
      const std::int64_t supplies = Shared::GetCounterValue(*ActionOf(eachKind).Reward, "supply", User);
      model.HeistRewardAmounts[eachKind.Id()] = supplies;
    }
    return model;
  }

  Awaiter<> ShowScreenAtTheLoot(const HeistCharacterProviderMono& thief) {
    co_await Engine::Until([&] { return thief.CheckIsCharacterReady(); });
    _screen.ShowView();
  }

  // `action` may give the player the loot. The server is told about it, and then clears this data, too.
  void End(const Shared::ActionDescription& action) {
    action.Make(User);
    User.HeistData().Clear();
  }

  // Called if the heist can't be shown, for example because the target's base can't be loaded. The player still gets
  // the loot, if this is possible, and the server chooses another target for the next heist.
  void CallOff() override {
    const Shared::HeistDescription* const kind = User.HeistData().Description.Value();
    const bool canGetLoot = kind && ActionOf(*kind).Check(User).IsRight();
    End(canGetLoot ? ActionOf(*kind) : User.Metadata().Actions.Get("call_off_heist"));
    _commands.Send<Shared::SetHeistUserDataRequest>();
  }

  // Called when the screen is covered. The next heist waits until the server has chosen a new target.
  void OnLeave() override {
    User.ReadOnly().HeistUser.UserInfoData.Reset();
    Unbind();
    _screen.HideView(false);
    _screen.ReleaseInstanceIfRequired();
  }

  void Unbind() {
    _bindings.ClearBindings();
    _cameraSystem.CameraRoot = nullptr;
    if (std::exchange(_holdsSounds, false)) _audio.Free(_audio.References.HeistAudioDescription);
  }

  HeistSceneProvider& _scene;
  HeistScreenPresenter& _screen;
  HeistCameraSystem& _cameraSystem;
  CommandManagerModel& _commands;
  CameraObject& _camera;
  AudioManager& _audio;
  Shared::ICounterData& _points;
  Bindings _bindings;
  bool _holdsSounds = false;
};

const Services<HeistCameraSystem, OutgoingHeistController> services;

}  // namespace Zendrik::Game
