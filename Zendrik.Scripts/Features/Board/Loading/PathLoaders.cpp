#include <array>

#include "Engine/Scopes/Scope.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/DungeonScreen.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/MainPanel.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/MapButton.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollUIPresenter.h"

namespace Zendrik::Game {

// A scope is a set of services that are created and destroyed together. These two also use the services of the board,
// so they are children of the board's scope.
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

    // The player can press the bet button only while no step is shown.
    _noStepPlays.AddFlag(_scene.Root()->IsStepPlaying);  // a NotFlag: true while IsStepPlaying is false
    _mainPanel.AddButtonsInteractableFlag(_noStepPlays);

    // The other panels are shown when the player enters the board.
    _diceRoll.ShowView(/*useAnimation=*/false);
    _mainPanel.ShowView(/*useAnimation=*/false);
  }
  void Dispose() override { _mainPanel.RemoveButtonsInteractableFlag(_noStepPlays); }

 private:
  PathSceneProvider& _scene;
  DiceRollUIPresenter& _diceRoll;
  MainPanelUIPresenter& _mainPanel;
  // The panels are loaded in this order. The last two are parts of panels that come before them, so they can't be
  // loaded earlier.
  const std::array<SingletonUIPresenterBase*, 5> _panels;
  Shared::NotFlag _noStepPlays{true};
};

namespace {
const Services<PathScopesManagerInitializer, LoadPathUIController> services;
}  // namespace

}  // namespace Zendrik::Game
