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

// Returns true if no animation covers or uncovers the screen at the moment.
bool ScreenFaderUIPresenter::FadeIsComplete() const {
  const bool isHidden = !ViewIsShowed().Value() && !IsShowPending();
  return _fadeIsComplete || isHidden;
}

// Called when a new session starts. Hides the fader, for the previous session may have ended while the fader covered
// the screen.
Awaiter<> ScreenFaderUIPresenter::OnLobbyStarting(Engine::Scope&) {
  _fade.ClearBindings();  // ends an animation that waits for the fader's view
  _fadeIsComplete = true;
  _covers = 0;                               // nobody wants the screen to be covered any more
  co_await CreateInstanceIfRequiredAsync();  // loads the fader already now, so that later fades don't wait for it
  HideView(/*useAnimation=*/false);
}

// Covers the screen by an animation, unless an earlier call has already done so. Waits until the animation has ended.
Awaiter<> ScreenFaderUIPresenter::FadeIn() {
  ShowView(/*useAnimation=*/false);
  ++_covers;
  if (_covers == 1) Fade(ScreenFaderUI::FadeType::BuilderFixIn);
  co_await Engine::Until([this] { return FadeIsComplete(); });
}

// Uncovers the screen when the game has reached the repair of a raided base (BuilderFix). If FadeIn was called several
// times, FadeOut has to be called as often. `_covers` counts how many of these calls are still missing.
Awaiter<> ScreenFaderUIPresenter::FadeOut() {
  if (_covers > 0) --_covers;  // it is already 0 if a new session has begun since FadeIn
  const bool mustStayCovered = _covers > 0;
  if (mustStayCovered) co_return;

  // Play the animation that uncovers the screen. If FadeIn is called again meanwhile, the screen stays covered.
  Fade(ScreenFaderUI::FadeType::BuilderFixOut);
  co_await Engine::Until([this] { return FadeIsComplete() || _covers > 0; });
  if (_covers == 0) HideView(/*useAnimation=*/false);
}

// Loads the fader's view if there is none yet, and then plays the animation of this type, which covers or uncovers the
// screen.
Awaiter<> ScreenFaderUIPresenter::FadeWhenLoaded(ScreenFaderUI::FadeType type) {
  const bool isLoaded = co_await CreateInstanceIfRequiredAsync();
  if (isLoaded) {
    View()->Fade(type);
  } else {
    _fadeIsComplete = true;  // there is no animation, but others wait for its end
  }
}

}  // namespace Zendrik::Game
