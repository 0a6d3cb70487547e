#pragma once

#include "Zendrik.Scripts/Interface/Dialogs/ScreenFaderUI.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Session/Lobby/Lobby.h"
#include "Zendrik.Scripts/Session/States/FixingBuilderFader.h"

// There is only one fader, which everybody uses:
//
//   _fader.ShowView(false);
//   _fader.Fade(ScreenFaderUI::FadeType::DeathIn);
//   co_await Until([this] { return _fader.FadeIsComplete(); });
namespace Zendrik::Game {

class ScreenFaderUIPresenter : public SingletonUIPresenter<ScreenFaderUI>,
                               public ILobbyListener,
                               public IFixingBuilderFader {
 public:
  void Fade(ScreenFaderUI::FadeType type);
  bool FadeIsComplete() const;

 private:
  Awaiter<> OnLobbyStarting(Engine::Scope& lobby) override;
  // These cover and uncover the screen on the way into and out of the repair of a raided base.
  Awaiter<> FadeIn() override;
  Awaiter<> FadeOut() override;

  // The back key must not close a screen that is covered.
  bool HideOnBackButton() const override { return true; }
  void HandleBackButton() override {}
  void OnSetView() override;
  Awaiter<> FadeWhenLoaded(ScreenFaderUI::FadeType type);

  Bindings _fade;
  bool _fadeIsComplete = true;
  int _covers = 0;  // how many calls of FadeIn still lack their FadeOut
};

}  // namespace Zendrik::Game
