#include "Zendrik.Scripts/Features/FirstLaunch/IntroVideo.h"

#include <cmath>

#include "Engine/Frames/Waits.h"
#include "Engine/Input/Input.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/VideoPlayer.h"
#include "Orvane.DataBinding/Binding/Behaviours.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizeBuilderFacade.h"

namespace Zendrik::Game {

void IntroVideoViewModel::Play() {
  const bool canBePlayed = HasTemplateInstance();
  if (canBePlayed) {
    Model().IsPlay.SetValue(true);
  } else {
    OnEnded();
  }
}

Awaiter<> IntroVideoViewModel::WaitForEndOfVideo() {
  if (!_ended) throw Framework::InvalidOperationError("The video has ended.");
  return _ended->GetAwaiter();
}

Awaiter<> IntroVideoViewModel::HideAfter(float seconds) {
  const float wholeSeconds = std::nearbyint(seconds);
  if (wholeSeconds > 0) co_await Engine::Seconds(wholeSeconds);
  Hide();
}

// Completes the task that WaitForEndOfVideo has returned.
void IntroVideoViewModel::OnEnded() {
  Model().IsPlay.SetValue(false);
  std::optional<Framework::Deferred<>> ended = std::exchange(_ended, std::nullopt);
  if (ended) ended->Complete();
}

// Before and after the film, Fade covers the screen.
class VideoPlayerCallbackBehaviour final : public VoidCallbackBehaviour {
 public:
  Ref<Engine::VideoPlayer> Player;
  Ref<Engine::Object> Fade;
  Ref<BaseTweenAnimation> HideFadeAnimation;
  Ref<Engine::Button> BackDoubleButton;

  void Play() {
    _listening.ClearBindings();
    Fade->SetActive(true);
    Player->SetEnabled(true);
    Player->TargetCamera = Engine::Camera::Main();
    _listening.Keep(Player->Prepared.Listen(On<&VideoPlayerCallbackBehaviour::StartVideo>(this)));
    _listening.Keep(Player->Ended.Listen(On<&VideoPlayerCallbackBehaviour::StopAndDestroy>(this)));
    _listening.StartTask(GiveUpUnlessPrepared());
    Player->Prepare();
  }

  void OnDestroyed() override { _listening.ClearBindings(); }

  using Self = VideoPlayerCallbackBehaviour;
  static constexpr MembersAfter<BindingBehaviour, &Self::Player, &Self::Fade, &Self::HideFadeAnimation,
                                &Self::BackDoubleButton>
      DeclareFields{};

 private:
  Awaiter<> GiveUpUnlessPrepared() {
    constexpr double secondsToPrepare = 5;
    co_await Engine::UnscaledSeconds(secondsToPrepare);
    if (!Player->IsPrepared()) StopAndDestroy(*Player);
  }

  // Called when the film has been loaded. It isn't a video file, but a scene in which the player's character appears.
  void StartVideo(Engine::VideoPlayer&) {
    HideCustomizationScene();
    Fade->SetActive(false);
    _listening.OnClick(BackDoubleButton, [this] {
      if (IsDoubleTap()) StopAndDestroy(*Player);
    });
    Player->Play();

    // In the film, the character has to be dressed as the player has chosen.
    const ClientData* const client = Client();
    if (client) _listening.StartTask(client->SelfCustomizationBuilder->FullRebuildCharacter());
  }

  static const ClientData* Client() { return GameManager::Instance() ? GameManager::Instance()->ClientData : nullptr; }

  // Hides the scene in which the player has chosen the character, because the film is shown in its place.
  static void HideCustomizationScene() {
    const ClientData* const client = Client();
    const ISceneProvider* const scene = client ? client->CharacterCustomizationProvider : nullptr;
    const auto* const root = scene ? dynamic_cast<SceneRoot*>(scene->AnyRoot()) : nullptr;
    if (!root) return;
    // The RootObjects are the light, which stays on, the place with the character, and the area in which the player
    // turns the character.
    constexpr std::size_t firstAfterLight = 1, rootObjects = 3;
    const std::size_t end = std::min(root->RootObjects.size(), rootObjects);
    for (std::size_t i = firstAfterLight; i < end; ++i) root->RootObjects[i]->SetActive(false);
  }

  // Called at each tap.
  bool IsDoubleTap() {
    const double now = Engine::Time::UnscaledNow();
    const double secondsSinceLastTap = now - _lastTap;
    const bool isRightPause = secondsSinceLastTap >= 0.1 && secondsSinceLastTap <= 0.3;
    const bool isSecondFingerDown = Engine::Input::Actions().Finger1Touch.IsPressed();  // Finger0 is the first one
    if (isRightPause && !isSecondFingerDown) return true;  // this ends the film, so no further tap matters
    _lastTap = now;
    return false;
  }

  // Called when the film ends, is skipped, or can't be loaded. The view itself is destroyed later: see ShowIntroStep.
  void StopAndDestroy(Engine::VideoPlayer&) {
    _listening.ClearBindings();
    Player->SetEnabled(false);
    Player->Stop();
    Fade->SetActive(true);

    // The cover (Fade) is removed a little before the board appears. So let the camera show the same colour until then.
    if (Player->TargetCamera) Player->TargetCamera->Background = Fade->Find<Engine::Image>()->Color();
    HideFadeAnimation->Play();
    NotifyObservers();  // the game goes on: see IntroVideoViewModel::OnEnded
  }

  Bindings _listening;
  double _lastTap = 0;
};

struct VideoPlayerPlayBehaviour final : WidgetBehaviour<bool, VideoPlayerCallbackBehaviour> {
  void UpdateValue(const bool& isPlay) override {
    if (isPlay) Widget().Play();
  }
};

const Register<VideoPlayerCallbackBehaviour, VideoPlayerPlayBehaviour> classes;
const Services<IntroVideoViewModel> services;

}  // namespace Zendrik::Game
