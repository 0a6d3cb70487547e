/*
 * Copies the stored memory into the shared ZombiesData at the start, and writes it back whenever
 * that data reports a change.
 */
#include "Zendrik.Scripts/Common/Preferences/PlayerPrefsWrapper.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// Remembers on this device which enemies the player has already met.
class ZombiesController : public IStartable, public IDisposable {
 public:
  // With another key, the memory already stored on a device would no longer be found.
  static constexpr std::string_view ZOMBIES_DATA_KEY = "ZombiesData";

  ZombiesController(ClientData& clientData, PlayerPrefsWrapper& preferences)
      : _zombies(clientData.ZombiesData), _preferences(preferences) {}

  void Start() override {
    const std::optional<ZombiesData::Stored> stored = _preferences.GetObject<ZombiesData::Stored>(ZOMBIES_DATA_KEY);
    // Filled before listening begins, so that no change can overwrite the stored memory before
    // it's read. Without a stored value, the memory starts out empty.
    _zombies.Memory = stored.value_or(ZombiesData::Stored{});
    _changed = _zombies.OnChanged.Listen(Framework::On<&ZombiesController::Store>(this));
  }
  // Replacing the subscription with an empty one ends it.
  void Dispose() override { _changed = {}; }

 private:
  void Store() { _preferences.SetObject(ZOMBIES_DATA_KEY, _zombies.Memory); }

  ZombiesData& _zombies;
  PlayerPrefsWrapper& _preferences;
  Framework::Subscription _changed;
};

namespace {
const Services<ZombiesController> services;
}  // namespace

}  // namespace Zendrik::Game
