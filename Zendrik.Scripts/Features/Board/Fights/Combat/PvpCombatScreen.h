#pragma once

#include "Zendrik.Scripts/Features/Board/Fights/Combat/CombatScreen.h"

namespace Zendrik::Game {

class UserCharacterMono;
template <class TState>
struct HealthBarManager;

// For fights with another player. Its bars are the manager's, which carry a name and a power; nobody is introduced.
class PvpCombatScreenUIPresenter : public CombatScreenUIPresenter {
 public:
  explicit PvpCombatScreenUIPresenter(HealthBarManager<PvpState>& healthBars) : _healthBarManager(healthBars) {}

  // It comes up over the chest once it is loaded, and shows a health from when that is set.
  void CreatePvpHealthBar(UserCharacterMono& character, const std::string& name, std::int64_t power);
  // Shows its power too.
  void EnableBar(const ICharacterObject& character);

  void CreatePveHealthBar(ICharacterObject&, bool, std::int64_t, const Vector3&) override {}
  void ShowZombieName(std::string_view) override {}
  void SetBossFlag(bool) override {}
  void HideZombieName() override {}

 private:
  HealthBarManager<PvpState>& _healthBarManager;
};

}  // namespace Zendrik::Game
