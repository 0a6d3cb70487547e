#pragma once

#include "Zendrik.Scripts/Interface/Dialogs/ScreenFaderUI.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Session/Lobby/Lobby.h"
#include "Zendrik.Scripts/Session/States/FixingBuilderFader.h"

// Covers and uncovers the whole screen. There is only one fader, which everybody uses:
//
//   _fader.ShowView(false);
//   _fader.Fade(ScreenFaderUI::FadeType::DeathIn);
//   co_await Until([this] { return _fader.FadeIsComplete(); });
namespace Zendrik::Game {

class ScreenFaderUIPresenter : public SingletonUIPresenter<ScreenFaderUI>,
                               public ILobbyListener,
                               public IFixingBuilderFader {
 public:
  // Plays the animation of this type, as soon as the view is loaded. If another one is playing, stops it.
  void Fade(ScreenFaderUI::FadeType type);
  // Returns true if no animation covers or uncovers the screen at the moment.
  bool FadeIsComplete() const;

 private:
  // Hides the fader when a new session starts, in case the session before has left it on the screen.
  Awaiter<> OnLobbyStarting(Engine::Scope& lobby) override;
  // FadeIn covers the screen, and FadeOut uncovers it. They are used while the game goes to the repair of a raided
  // base.
  Awaiter<> FadeIn() override;
  Awaiter<> FadeOut() override;

  // The fader takes the back key, but does nothing. So the key can't close a screen that is covered.
  bool HideOnBackButton() const override { return true; }
  void HandleBackButton() override {}
  void OnSetView() override;
  Awaiter<> FadeWhenLoaded(ScreenFaderUI::FadeType type);

  Bindings _fade;
  bool _fadeIsComplete = true;
  int _covers = 0;  // how many calls of FadeIn still lack their FadeOut
};

}  // namespace Zendrik::Game
