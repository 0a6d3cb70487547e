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
  HasTemplateInstance() ? Model().IsPlay.SetValue(true) : OnEnded();
}

Awaiter<> IntroVideoViewModel::WaitForEndOfVideo() {
  if (!_ended) throw Framework::InvalidOperationError("The video has ended.");
  return _ended->GetAwaiter();
}

Awaiter<> IntroVideoViewModel::HideAfter(float seconds) {
  if (const float whole = std::nearbyint(seconds); whole > 0) co_await Engine::Seconds(whole);
  Hide();
}

void IntroVideoViewModel::OnEnded() {
  Model().IsPlay.SetValue(false);
  if (auto ended = std::exchange(_ended, std::nullopt)) ended->Complete();
}

// Plays the film, covers the screen before and after it, and reports its end.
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

  void StartVideo(Engine::VideoPlayer&) {
    HideCustomizationScene();
    Fade->SetActive(false);
    _listening.OnClick(BackDoubleButton, [this] {
      if (IsDoubleTap()) StopAndDestroy(*Player);
    });
    Player->Play();
    // The survivor acts in it.
    if (const ClientData* const client = Client())
      _listening.StartTask(client->SelfCustomizationBuilder->FullRebuildCharacter());
  }

  static const ClientData* Client() { return GameManager::Instance() ? GameManager::Instance()->ClientData : nullptr; }

  // The film takes the place of its second and third object.
  static void HideCustomizationScene() {
    const ClientData* const client = Client();
    const ISceneProvider* const scene = client ? client->CharacterCustomizationProvider : nullptr;
    const auto* const root = scene ? dynamic_cast<SceneRoot*>(scene->AnyRoot()) : nullptr;
    for (std::size_t i = 1; root && i < std::min<std::size_t>(root->RootObjects.size(), 3); ++i) {
      root->RootObjects[i]->SetActive(false);
    }
  }

  bool IsDoubleTap() {
    const double now = Engine::Time::UnscaledNow(), pause = now - _lastTap;
    if (pause >= 0.1 && pause <= 0.3 && !Engine::Input::Actions().Finger1Touch.IsPressed()) return true;
    _lastTap = now;
    return false;
  }

  void StopAndDestroy(Engine::VideoPlayer&) {
    _listening.ClearBindings();
    Player->SetEnabled(false);
    Player->Stop();
    Fade->SetActive(true);
    // The cover goes a little before the board comes.
    if (Player->TargetCamera) Player->TargetCamera->Background = Fade->Find<Engine::Image>()->Color();
    HideFadeAnimation->Play();
    NotifyObservers();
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
