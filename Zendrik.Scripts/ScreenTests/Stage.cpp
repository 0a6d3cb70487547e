#include "Zendrik.Scripts/ScreenTests/Stage.h"

#include "Engine/Interface/Layout.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {

Stage::Stage() {
  _game.Player.Patience = 20;
  _game.Start();
  _game.Player.ExpectsErrors = true;
  // A sample may switch the automatic dice on, and a fight behind its screen has claims of its own.
  _game.Get<IDiceRollProvider>().CanExecute = false;

  const UILayerStackManager& layers = ScreenContext::Current().Layers();
  _parent = layers[UILayerStackType::ForeLayer].AddChild("Parent");
  Engine::Rectangle::Of(*_parent).SetPlace("inset 80");
  _parent->Add<Engine::VerticalLayout>();
}

}  // namespace Zendrik::Game
