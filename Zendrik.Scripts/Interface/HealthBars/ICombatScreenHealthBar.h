#pragma once

namespace Zendrik::Game {

// A health bar over the head of a fighter.
class ICombatScreenHealthBar {
 public:
  virtual ~ICombatScreenHealthBar() = default;

  virtual void Show() = 0;
  virtual void Hide() = 0;
  // ModifyHealth also shows how much was lost, by a second bar.
  virtual void SetHealth(float health, float maxHealth) = 0;
  virtual void ModifyHealth(float health, float maxHealth) = 0;
};

}  // namespace Zendrik::Game
