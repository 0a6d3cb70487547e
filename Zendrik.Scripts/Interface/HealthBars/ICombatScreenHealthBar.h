#pragma once

namespace Zendrik::Game {

// A floating bar as a combat screen sees it.
class ICombatScreenHealthBar {
 public:
  virtual ~ICombatScreenHealthBar() = default;

  virtual void Show() = 0;
  virtual void Hide() = 0;
  // At once, or with the damage bar catching up.
  virtual void SetHealth(float health, float maxHealth) = 0;
  virtual void ModifyHealth(float health, float maxHealth) = 0;
};

}  // namespace Zendrik::Game
