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
  return _fadeIsComplete || (!ViewIsShowed().Value() && !IsShowPending());
}

Awaiter<> ScreenFaderUIPresenter::OnLobbyStarting(Engine::Scope&) {
  _fade.ClearBindings();
  _fadeIsComplete = true;
  _covers = 0;
  co_await CreateInstanceIfRequiredAsync();
  HideView(false);
}

Awaiter<> ScreenFaderUIPresenter::FadeIn() {
  ShowView(false);
  if (++_covers == 1) Fade(ScreenFaderUI::FadeType::BuilderFixIn);
  co_await Engine::Until([this] { return FadeIsComplete(); });
}

// The last of them uncovers the screen, unless the next one comes meanwhile.
Awaiter<> ScreenFaderUIPresenter::FadeOut() {
  // One that began in the session before is counted no more.
  if (_covers > 0 && --_covers > 0) co_return;
  Fade(ScreenFaderUI::FadeType::BuilderFixOut);
  co_await Engine::Until([this] { return FadeIsComplete() || _covers > 0; });
  if (_covers == 0) HideView(false);
}

Awaiter<> ScreenFaderUIPresenter::FadeWhenLoaded(ScreenFaderUI::FadeType type) {
  // Nobody is left waiting for a fader that can't be loaded.
  if (co_await CreateInstanceIfRequiredAsync()) {
    View()->Fade(type);
  } else {
    _fadeIsComplete = true;
  }
}

}  // namespace Zendrik::Game
