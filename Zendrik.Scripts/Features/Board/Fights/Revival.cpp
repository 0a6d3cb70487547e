#include "Zendrik.Scripts/Features/Board/Fights/Revival.h"

#include "Engine/Frames/Waits.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Features/Board/Environment/EnvironmentController.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/CombatScreen.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/ZombiePowerWidget.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileView.h"
#include "Zendrik.Scripts/Interface/Dialogs/ScreenFaderUIPresenter.h"
#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {
namespace {

const Services<Revival> services;

// The fader outlasts the session, so it is not left over the screen by a revival that is cut short.
class ShownFader {
 public:
  explicit ShownFader(ScreenFaderUIPresenter& fader) : _fader(fader) { fader.ShowView(false); }
  ShownFader(const ShownFader&) = delete;
  ~ShownFader() {
    if (_fader) _fader->HideView(false);
  }

  Awaiter<> Fade(ScreenFaderUI::FadeType type, CancellationToken token) const {
    _fader->Fade(type);
    return Engine::Until([fader = _fader] { return !fader || fader->FadeIsComplete(); }, std::move(token));
  }

 private:
  ServiceRef<ScreenFaderUIPresenter> _fader;
};

}  // namespace

Awaiter<> Revival::Revive(bool keepsEffects, CancellationToken token) {
  const ShownFader fader(_fader);
  co_await fader.Fade(ScreenFaderUI::FadeType::DeathIn, token);

  _powerWidget.Hide();
  if (keepsEffects) {
    _views.GetCurrentTileView()->ClearEnemies();
  } else {
    _views.GetCurrentTileView()->ClearLandingZoneObjects(false);
  }
  _scene.Root()->Character->Revive();
  _combatScreen.ClearHealthBars();
  co_await _environment.UpdatePathEnvironment(token);

  co_await fader.Fade(ScreenFaderUI::FadeType::DeathOut, token);
}

}  // namespace Zendrik::Game
