#pragma once

#include <map>
#include <memory>

#include "Zendrik.Scripts/Interface/HealthBars/ICombatScreenHealthBar.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Engine {
class Localize;
}
namespace DataBinding {
class AlphaAnimation;
class TweenAnimation;
}  // namespace DataBinding

// The screen that is shown over a fight. It has a health bar for each fighter, and the name of an enemy that the camera
// introduces.
namespace Zendrik::Game {

class HealthBarUIView;
class ICharacterObject;
class PlayerHealthBarViewModel;
class ScreenFaderUIPresenter;
struct ClientData;

struct CombatScreenUIView : UIView {
  Ref<HealthBarUIView> HealthBarTemplate;
  Ref<Engine::Object> Root;  // the parent of the health bars
  Ref<Engine::Object> ZombieNameRoot;
  Ref<Engine::Localize> ZombieName;
  std::vector<Ref<DataBinding::TweenAnimation>> TweenAnimations;  // played while an enemy is introduced
  Color BottomGlowNormalColor, BottomGlowBossColor;
  Ref<Engine::Image> BottomGlow;
  Ref<Engine::Object> TopGlow;                      // only shown for a boss
  Ref<DataBinding::AlphaAnimation> FrontGlowTween;  // fades the glow in, up to the alpha of its colour

  using Self = CombatScreenUIView;
  static constexpr MembersAfter<UIView, &Self::HealthBarTemplate, &Self::Root, &Self::ZombieNameRoot, &Self::ZombieName,
                                &Self::TweenAnimations, &Self::BottomGlowNormalColor, &Self::BottomGlowBossColor,
                                &Self::BottomGlow, &Self::TopGlow, &Self::FrontGlowTween>
      DeclareFields{};
};

// All health bars are removed when the screen is hidden.
class CombatScreenUIPresenter : public SingletonUIPresenter<CombatScreenUIView> {
 public:
  // Call this each time before ShowView. The view must have been loaded by then.
  void Init() { View()->ZombieNameRoot->SetActive(false); }
  void HideView(bool useAnimation = true, Completion completion = {}) override;

  // Does nothing if the enemy already has a health bar.
  virtual void CreatePveHealthBar(ICharacterObject& character, bool increasedHpBar, std::int64_t power,
                                  const Vector3& additionalOffset) = 0;
  // SetHealth changes the character's health bar at once, and ModifyHealth changes it with an animation.
  void SetHealth(ICharacterObject& character, std::int64_t health, std::int64_t maxHealth);
  void ModifyHealth(ICharacterObject& character, std::int64_t health, std::int64_t maxHealth);
  void ClearHealthBars();

  // For an enemy that the camera introduces: its name, a glow at the edge of the screen, which is different for a boss,
  // and the animations that are played meanwhile.
  virtual void ShowZombieName(std::string_view term) = 0;
  virtual void SetBossFlag(bool isBoss) = 0;
  virtual void HideZombieName() = 0;
  std::vector<Ref<DataBinding::TweenAnimation>> TweenAnimations() const;

 protected:
  bool HideOnBackButton() const override { return false; }
  void OnDispose() override;

  std::map<const ICharacterObject*, std::unique_ptr<ICombatScreenHealthBar>> _healthBars;

 private:
  ICombatScreenHealthBar* FindBar(ICharacterObject& character, std::string_view verb) const;
};

// The screen of a fight on the board. It also shows the player's own health bar.
class LandingCombatScreenUIPresenter : public CombatScreenUIPresenter,
                                       public IAvailableForPopupView,
                                       public IStateActivatable<PathState> {
 public:
  LandingCombatScreenUIPresenter(PlayerHealthBarViewModel& playerHealthBar, ClientData& clientData,
                                 ScreenFaderUIPresenter& screenFader)
      : _playerHealthBar(playerHealthBar), _clientData(clientData), _screenFader(screenFader) {}

  void ShowView(bool useAnimation = true, Completion completion = {}) override;
  void HideView(bool useAnimation = true, Completion completion = {}) override;

  void CreatePveHealthBar(ICharacterObject& character, bool increasedHpBar, std::int64_t power,
                          const Vector3& additionalOffset) override;
  void ShowZombieName(std::string_view term) override;
  void SetBossFlag(bool isBoss) override;
  void HideZombieName() override;

  Awaiter<> StateActivateAsync(CancellationToken token) override;
  void StateDeactivate() override {}

 private:
  Awaiter<> ShowPlayerHealthAfterPvp(CancellationToken token);

  PlayerHealthBarViewModel& _playerHealthBar;
  ClientData& _clientData;
  ScreenFaderUIPresenter& _screenFader;
};

}  // namespace Zendrik::Game
