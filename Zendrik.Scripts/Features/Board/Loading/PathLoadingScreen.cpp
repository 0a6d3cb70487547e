#include "Zendrik.Scripts/Features/Board/Loading/PathLoadingScreen.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Scene/BoardViewDescriptions.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

namespace Zendrik::Game {
namespace {
const Register<PathLoadingUIComponent> classes;
const Services<PathLoadingViewFactory> services;
}  // namespace

Awaiter<> PathLoadingViewModel::LoadDataAsync() {
  const auto look = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<BiomeViewDescription>(Model().Biome);
  NameTerm.SetValue(look->NameTerm);
  const std::string image = look->LoadingImage.Key;
  ViewDescriptionManager::Release(look);
  Sprite.SetValue(co_await _sprites.LoadAssetAsync(image));
}

Awaiter<> PathLoadingViewModel::FadeIn() {
  Awaiter<> covered = _fade.emplace().GetAwaiter();  // completed by CompleteFadeIn
  _analytics.SendScreenSwitch("path_loading_screen");
  Open();
  return covered;
}

void PathLoadingViewModel::CompleteFadeIn() {
  std::optional<Framework::Deferred<>> fade = std::exchange(_fade, {});
  if (fade) fade->Complete();  // FadeIn completes now
}

void PathLoadingUIComponent::DeclareFields(Framework::Fields<PathLoadingUIComponent> fields) {
  using Self = PathLoadingUIComponent;
  Members<&Self::Image, &Self::Name, &Self::AnimationTween, &Self::FadeDelay>()(fields);
}

void PathLoadingView::BindViewModel() {
  Follow(ViewModel().NameTerm, [this](const std::string& term) { Instance().Name->SetTerm(term); });
  Follow(ViewModel().Sprite, Instance().Image);
  Listen(Instance().AnimationTween->Complete, [this] { OnFaded(); });
}

// Called after the fade in, and again after the fade out.
void PathLoadingView::OnFaded() {
  const bool isFirstCall = !_canHide;
  if (!isFirstCall) return;  // the screen has faded out, and nothing is left to do

  _canHide = true;               // FadeOut waits for this
  ViewModel().CompleteFadeIn();  // the screen covers everything now, so the board behind it can be replaced
}

void PathLoadingView::Activate() {
  ActivationView::Activate();
  _canHide = false;
  Instance().AnimationTween->Play();
}

void PathLoadingView::Deactivate() {
  if (Root() && Root()->IsActive()) StartTask(FadeOut());
}

Awaiter<> PathLoadingView::FadeOut() {
  // The loading may be over before the screen has faded in. Without a pause, the screen would just flash.
  if (!_canHide) {
    co_await Engine::Until([this] { return _canHide; }, LifeTimeToken());
    co_await Engine::Seconds(Instance().FadeDelay);
  }
  Instance().AnimationTween->PlayInvert();
  while (Instance().AnimationTween->IsPlaying()) co_await Engine::NextFrame();
  ActivationView::Deactivate();
}

}  // namespace Zendrik::Game
