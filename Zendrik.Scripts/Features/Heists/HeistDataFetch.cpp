#include "Orvane.Local.Shared/Messages/RaidMessages.h"
#include "Zendrik.Scripts/Features/LiveEvents/Heist/HeistTarget.h"
#include "Zendrik.Scripts/Features/Raids/AttackStates.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {

// Asks the server to choose whom the player will rob next.
class HeistDataFetchController final : public IStartable, public IDisposable {
 public:
  HeistDataFetchController(Shared::IUser& user, HeistSceneProvider& scene, CommandManagerModel& commands)
      : _user(user), _scene(scene), _commands(commands) {}

  void Start() override {
    if (!HasHeistTarget(_user)) Fetch();
    _loaded = _scene.IsSceneLoaded().Changed.Listen(Framework::On<&HeistDataFetchController::OnLoadedChanged>(this));
  }
  void Dispose() override { _loaded = {}; }

 private:
  // The scene of the robbed base is unloaded after each heist, which is the time to ask for the next target.
  void OnLoadedChanged(const bool&, const bool& isLoaded) {
    if (!isLoaded) Fetch();
  }
  // The server's answer comes as a change of the player's state.
  void Fetch() { _commands.Send<Shared::SetHeistUserDataRequest>(); }

  Shared::IUser& _user;
  HeistSceneProvider& _scene;
  CommandManagerModel& _commands;
  Framework::Subscription _loaded;
};

const Services<HeistDataFetchController> services;

}  // namespace Zendrik::Game
