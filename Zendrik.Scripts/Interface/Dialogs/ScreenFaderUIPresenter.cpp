#include "Zendrik.Scripts/Interface/Dialogs/ScreenFaderUIPresenter.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Scopes/ServiceClass.h"

namespace Zendrik::Game {
namespace {

const Engine::Services<ScreenFaderUIPresenter> services;

}  // namespace

void ScreenFaderUIPresenter::OnSetView() {
  View()->Owner().SetActive(false);
  UntilDisposed().Listen(View()->FadeComplete, [this] { _fadeIsComplete = true; });
}

void ScreenFaderUIPresenter::Fade(ScreenFaderUI::FadeType type) {
  _fadeIsComplete = false;
  _fade.ClearBindings();
  _fade.StartTask(FadeWhenLoaded(type));
}

bool ScreenFaderUIPresenter::FadeIsComplete() const {
  const bool isHidden = !ViewIsShowed().Value() && !IsShowPending();
  return _fadeIsComplete || isHidden;
}

// Called when a new session starts.
Awaiter<> ScreenFaderUIPresenter::OnLobbyStarting(Engine::Scope&) {
  _fade.ClearBindings();
  _fadeIsComplete = true;
  _covers = 0;
  co_await CreateInstanceIfRequiredAsync();
  HideView(/*useAnimation=*/false);
}

// Covers the screen, unless another call has already done so.
Awaiter<> ScreenFaderUIPresenter::FadeIn() {
  ShowView(/*useAnimation=*/false);
  ++_covers;
  if (_covers == 1) Fade(ScreenFaderUI::FadeType::BuilderFixIn);
  co_await Engine::Until([this] { return FadeIsComplete(); });
}

// Uncovers the screen when everybody who has called FadeIn has also called this.
Awaiter<> ScreenFaderUIPresenter::FadeOut() {
  // If FadeIn was called in the session before, _covers has been set to 0 since.
  if (_covers > 0) --_covers;
  if (_covers > 0) co_return;

  // FadeIn may be called again meanwhile. The screen then stays covered.
  Fade(ScreenFaderUI::FadeType::BuilderFixOut);
  co_await Engine::Until([this] { return FadeIsComplete() || _covers > 0; });
  if (_covers == 0) HideView(/*useAnimation=*/false);
}

// Loads the fader if necessary, and then plays the animation.
Awaiter<> ScreenFaderUIPresenter::FadeWhenLoaded(ScreenFaderUI::FadeType type) {
  const bool isLoaded = co_await CreateInstanceIfRequiredAsync();
  if (isLoaded) {
    View()->Fade(type);
  } else {
    _fadeIsComplete = true;  // so that nobody waits forever
  }
}

}  // namespace Zendrik::Game
