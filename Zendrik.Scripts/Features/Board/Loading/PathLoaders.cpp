// What is made ready with each scope of the board.

#include <array>

#include "Engine/Scopes/Scope.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/DungeonScreen.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/MainPanel.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/MapButton.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollUIPresenter.h"

namespace Zendrik::Game {

// These two states play on the board's scene, so their scopes lie below the board's.
class PathScopesManagerInitializer : public IScopeLoader<PathInstaller> {
 public:
  PathScopesManagerInitializer(ScopesManager& scopes, Engine::Scope& scope) : _scopes(scopes), _scope(scope) {}

  Awaiter<> ScopeLoadAsync(CancellationToken) override {
    _scopes.CreateScopeModel<PvpInstaller>(ScopeNames::Pvp, &_scope);
    _scopes.CreateScopeModel<HeistInstaller>(ScopeNames::Heist, &_scope);
    co_return;
  }

 private:
  ScopesManager& _scopes;
  Engine::Scope& _scope;
};

class LoadPathUIController : public IScopeStarter<PathInstaller>, public IDisposable {
 public:
  LoadPathUIController(PathSceneProvider& scene, MapBtnUIPresenter& mapButton, BottomPanelUIPresenter& bottomPanel,
                       DungeonScreenUIPresenter& dungeonScreen, DiceRollUIPresenter& diceRoll,
                       MainPanelUIPresenter& mainPanel)
      : _scene(scene),
        _diceRoll(diceRoll),
        _mainPanel(mainPanel),
        _panels{&mapButton, &bottomPanel, &dungeonScreen, &diceRoll, &mainPanel} {}

  Awaiter<> ScopeStartAsync(CancellationToken token) override {
    for (SingletonUIPresenterBase* panel : _panels) {
      co_await panel->CreateInstanceIfRequiredAsync();
      if (token.IsCancelled()) co_return;
    }
    _noStepPlays.AddFlag(_scene.Root()->IsStepPlaying);
    _mainPanel.AddButtonsInteractableFlag(_noStepPlays);
    _diceRoll.ShowView(false);
    _mainPanel.ShowView(false);
  }
  void Dispose() override { _mainPanel.RemoveButtonsInteractableFlag(_noStepPlays); }

 private:
  PathSceneProvider& _scene;
  DiceRollUIPresenter& _diceRoll;
  MainPanelUIPresenter& _mainPanel;
  const std::array<SingletonUIPresenterBase*, 5> _panels;  // the last two get their views from those before
  Shared::NotFlag _noStepPlays{true};
};

namespace {
const Services<PathScopesManagerInitializer, LoadPathUIController> services;
}  // namespace

}  // namespace Zendrik::Game
