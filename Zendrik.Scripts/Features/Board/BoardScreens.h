#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "Engine/Geometry/Vectors.h"
#include "Engine/Objects/Entity.h"
#include "Orvane.Framework/Events/Event.h"

// What the loop of the board asks of the screens that come up in it. Each is a service that may be absent.
namespace DataBinding {
class TweenAnimation;
}

namespace Zendrik::Game {

class ICharacterObject;
class SingletonUIPresenterBase;

// A presenter answers with itself.
class IBoardPresenter {
 public:
  virtual ~IBoardPresenter() = default;
  virtual SingletonUIPresenterBase& Presenter() = 0;
};

class IForkScreen : public IBoardPresenter {
 public:
  // After it has made the action of the chosen way, and hidden itself.
  Framework::Event<> OnSelectPathEvent;
};

class ICombatScreen : public IBoardPresenter {
 public:
  // Before each show, with the view loaded.
  virtual void Init() = 0;

  virtual void CreatePveHealthBar(ICharacterObject& character, bool increasedHpBar, std::int64_t power,
                                  const Engine::Vector3& additionalOffset) = 0;
  virtual void SetHealth(ICharacterObject& character, std::int64_t health, std::int64_t maxHealth) = 0;
  virtual void ModifyHealth(ICharacterObject& character, std::int64_t health, std::int64_t maxHealth) = 0;
  virtual void ClearHealthBars() = 0;

  // For the introduction of an enemy, which also plays the tweens.
  virtual void ShowZombieName(std::string_view term) = 0;
  virtual void SetBossFlag(bool isBoss) = 0;
  virtual void HideZombieName() = 0;
  virtual std::vector<Engine::Ref<DataBinding::TweenAnimation>> TweenAnimations() const = 0;
};
class ILandingCombatScreen : public virtual ICombatScreen {};

class IZombiePowerWidgetController {
 public:
  virtual ~IZombiePowerWidgetController() = default;
  virtual void Show(std::int64_t powerScore, bool isBoss, int enemyCount) = 0;
  virtual void Hide() = 0;
};

}  // namespace Zendrik::Game
