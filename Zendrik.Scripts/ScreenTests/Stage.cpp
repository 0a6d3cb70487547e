#include "Zendrik.Scripts/ScreenTests/Stage.h"

#include "Engine/Interface/Layout.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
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

void Stage::SetCounter(const std::string& id, std::int64_t amount) {
  _game.WaitForServer();
  for (Shared::IUser* user : {&_game.ServerUser(), &_game.User()}) user->GetCounter(id).SetAmount(amount);
}

}  // namespace Zendrik::Game
