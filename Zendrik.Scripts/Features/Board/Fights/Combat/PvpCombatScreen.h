#pragma once

#include "Zendrik.Scripts/Features/Board/Fights/Combat/CombatScreen.h"

namespace Zendrik::Game {

class UserCharacterMono;
template <class TState>
struct HealthBarManager;

// The screen of a fight against another player. The camera never introduces anybody in such a fight, so the functions
// for that do nothing.
class PvpCombatScreenUIPresenter : public CombatScreenUIPresenter {
 public:
  explicit PvpCombatScreenUIPresenter(HealthBarManager<PvpState>& healthBars) : _healthBarManager(healthBars) {}

  // Adds a bar over the character's chest. It first shows only the name; the health appears with the first SetHealth.
  void CreatePvpHealthBar(UserCharacterMono& character, const std::string& name, std::int64_t power);
  // Lets the character's bar show the power, too.
  void EnableBar(const ICharacterObject& character);

  void CreatePveHealthBar(ICharacterObject&, bool, std::int64_t, const Vector3&) override {}
  void ShowZombieName(std::string_view) override {}
  void SetBossFlag(bool) override {}
  void HideZombieName() override {}

 private:
  HealthBarManager<PvpState>& _healthBarManager;
};

}  // namespace Zendrik::Game
