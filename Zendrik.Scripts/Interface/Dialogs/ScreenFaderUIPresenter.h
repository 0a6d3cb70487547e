#pragma once

#include "Zendrik.Scripts/Interface/Dialogs/ScreenFaderUI.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Session/Lobby/Lobby.h"
#include "Zendrik.Scripts/Session/States/FixingBuilderFader.h"

// The one fader of the run:
//
//   _fader.ShowView(false);
//   _fader.Fade(ScreenFaderUI::FadeType::DeathIn);
//   co_await Until([this] { return _fader.FadeIsComplete(); });
namespace Zendrik::Game {

class ScreenFaderUIPresenter : public SingletonUIPresenter<ScreenFaderUI>,
                               public ILobbyListener,
                               public IFixingBuilderFader {
 public:
  // In place of one that is under way. It begins once the view is loaded.
  void Fade(ScreenFaderUI::FadeType type);
  // Or was cut short by a hide.
  bool FadeIsComplete() const;

 private:
  // Whatever the session before has left of a fade is forgotten.
  Awaiter<> OnLobbyStarting(Engine::Scope& lobby) override;
  Awaiter<> FadeIn() override;
  Awaiter<> FadeOut() override;

  // The key closes nothing that lies in the dark.
  bool HideOnBackButton() const override { return true; }
  void HandleBackButton() override {}
  void OnSetView() override;
  Awaiter<> FadeWhenLoaded(ScreenFaderUI::FadeType type);

  Bindings _fade;
  bool _fadeIsComplete = true;
  int _covers = 0;  // ways to the repair that are under way behind it
};

}  // namespace Zendrik::Game
