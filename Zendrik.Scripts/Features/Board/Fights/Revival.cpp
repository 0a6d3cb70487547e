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

// Hides the fader, which darkens the screen, even if the revival is cancelled.
class ShownFader {
 public:
  explicit ShownFader(ScreenFaderUIPresenter& fader) : _fader(fader) { fader.ShowView(/*useAnimation=*/false); }
  ShownFader(const ShownFader&) = delete;
  ~ShownFader() {
    if (_fader) _fader->HideView(/*useAnimation=*/false);
  }

  Awaiter<> Fade(ScreenFaderUI::FadeType type, CancellationToken token) const {
    _fader->Fade(type);
    return Engine::Until([fader = _fader] { return !fader || fader->FadeIsComplete(); }, std::move(token));
  }

 private:
  ServiceRef<ScreenFaderUIPresenter> _fader;
};

}  // namespace

// Lets the character stand up again after a lost fight, while the screen is dark. The enemies disappear from the tile,
// and so do its visual effects. Only after a fight against a boss (`keepsEffects`), these effects stay.
Awaiter<> Revival::Revive(bool keepsEffects, CancellationToken token) {
  const ShownFader fader(_fader);  // covers the board until the end of this function
  co_await fader.Fade(ScreenFaderUI::FadeType::DeathIn, token);

  // The screen is dark now.
  _powerWidget.Hide();
  if (keepsEffects) {
    _views.GetCurrentTileView()->ClearEnemies();
  } else {
    _views.GetCurrentTileView()->ClearLandingZoneObjects(/*isTileRemoved=*/false);  // the enemies and the effects
  }
  _scene.Root()->Character->Revive();
  _combatScreen.ClearHealthBars();
  // Rules could change the time of day or the weather after a lost fight. The present ones don't.
  co_await _environment.UpdatePathEnvironment(token);

  co_await fader.Fade(ScreenFaderUI::FadeType::DeathOut, token);
}

}  // namespace Zendrik::Game
