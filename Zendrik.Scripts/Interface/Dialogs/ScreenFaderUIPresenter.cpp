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

Awaiter<> ScreenFaderUIPresenter::OnLobbyStarting(Engine::Scope&) {
  _fade.ClearBindings();
  _fadeIsComplete = true;
  co_await CreateInstanceIfRequiredAsync();
  HideView(false);
}

Awaiter<> ScreenFaderUIPresenter::FadeIn() {
  ShowView(false);
  Fade(ScreenFaderUI::FadeType::BuilderFixIn);
  co_await Engine::Until([this] { return _fadeIsComplete; });
}

Awaiter<> ScreenFaderUIPresenter::FadeOut() {
  Fade(ScreenFaderUI::FadeType::BuilderFixOut);
  co_await Engine::Until([this] { return _fadeIsComplete; });
  HideView(false);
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
