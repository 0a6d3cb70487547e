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

// The previous session may have ended while the fader covered the screen.
Awaiter<> ScreenFaderUIPresenter::OnLobbyStarting(Engine::Scope&) {
  _fade.ClearBindings();  // ends an animation that waits for the fader's view
  _fadeIsComplete = true;
  _covers = 0;                               // nobody wants the screen to be covered any more
  co_await CreateInstanceIfRequiredAsync();  // loads the fader already now, so that later fades don't wait for it
  HideView(/*useAnimation=*/false);
}

Awaiter<> ScreenFaderUIPresenter::FadeIn() {
  ShowView(/*useAnimation=*/false);
  ++_covers;  // calls of FadeIn that still lack their FadeOut
  if (_covers == 1) Fade(ScreenFaderUI::FadeType::BuilderFixIn);
  co_await Engine::Until([this] { return FadeIsComplete(); });
}

// If FadeIn was called several times, FadeOut has to be called as often. `_covers` counts how many of these calls are
// still missing.
Awaiter<> ScreenFaderUIPresenter::FadeOut() {
  if (_covers > 0) --_covers;  // it is already 0 if a new session has begun since FadeIn
  const bool mustStayCovered = _covers > 0;
  if (mustStayCovered) co_return;

  // If FadeIn is called again during this animation, the screen stays covered.
  Fade(ScreenFaderUI::FadeType::BuilderFixOut);
  co_await Engine::Until([this] { return FadeIsComplete() || _covers > 0; });
  if (_covers == 0) HideView(/*useAnimation=*/false);
}

Awaiter<> ScreenFaderUIPresenter::FadeWhenLoaded(ScreenFaderUI::FadeType type) {
  const bool isLoaded = co_await CreateInstanceIfRequiredAsync();
  if (isLoaded) {
    View()->Fade(type);
  } else {
    _fadeIsComplete = true;  // there is no animation, but others wait for its end
  }
}

}  // namespace Zendrik::Game
