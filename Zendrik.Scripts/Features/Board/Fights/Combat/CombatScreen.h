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

// What lies over a fight: a bar over each enemy, and the name of one that is being introduced.
namespace Zendrik::Game {

class HealthBarUIView;
class ICharacterObject;
class PlayerHealthBarViewModel;
class ScreenFaderUIPresenter;
struct ClientData;

struct CombatScreenUIView : UIView {
  Ref<HealthBarUIView> HealthBarTemplate;
  Ref<Engine::Object> Root;  // of the bars
  Ref<Engine::Object> ZombieNameRoot;
  Ref<Engine::Localize> ZombieName;
  std::vector<Ref<DataBinding::TweenAnimation>> TweenAnimations;  // of the introduction
  Color BottomGlowNormalColor, BottomGlowBossColor;
  Ref<Engine::Image> BottomGlow;
  Ref<Engine::Object> TopGlow;                      // for a boss alone
  Ref<DataBinding::AlphaAnimation> FrontGlowTween;  // ends at the alpha of the glow's colour

  static void DeclareFields(Framework::Fields<CombatScreenUIView> fields);
};

// Has at most one bar for each character, until it is hidden.
class CombatScreenUIPresenter : public SingletonUIPresenter<CombatScreenUIView> {
 public:
  // Before each show, with the view loaded.
  void Init() { View()->ZombieNameRoot->SetActive(false); }
  void HideView(bool useAnimation = true, Completion completion = {}) override;

  virtual void CreatePveHealthBar(ICharacterObject& character, bool increasedHpBar, std::int64_t power,
                                  const Vector3& additionalOffset) = 0;
  // Both only warn for a character without a bar.
  void SetHealth(ICharacterObject& character, std::int64_t health, std::int64_t maxHealth);
  void ModifyHealth(ICharacterObject& character, std::int64_t health, std::int64_t maxHealth);
  void ClearHealthBars();

  // For the introduction of an enemy, which also plays the tweens.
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

// For fights on the board. It brings the player's own bar with it, which fills up again after a hide with animation.
class LandingCombatScreenUIPresenter : public CombatScreenUIPresenter,
                                       public IAvailableForPopupView,
                                       public IStateActivatable<PathState> {
 public:
  LandingCombatScreenUIPresenter(PlayerHealthBarViewModel& playerHealthBar, ClientData& clientData,
                                 ScreenFaderUIPresenter& screenFader)
      : _playerHealthBar(playerHealthBar), _clientData(clientData), _screenFader(screenFader) {}

  void ShowView(bool useAnimation = true, Completion completion = {}) override;
  void HideView(bool useAnimation = true, Completion completion = {}) override;

  // It shows from the first hit on.
  void CreatePveHealthBar(ICharacterObject& character, bool increasedHpBar, std::int64_t power,
                          const Vector3& additionalOffset) override;
  void ShowZombieName(std::string_view term) override;
  void SetBossFlag(bool isBoss) override;
  void HideZombieName() override;

  // Back from a fight with another player, the bar shows what that has cost.
  Awaiter<> StateActivateAsync(CancellationToken token) override;
  void StateDeactivate() override {}

 private:
  Awaiter<> ShowPlayerHealthAfterPvp(CancellationToken token);

  PlayerHealthBarViewModel& _playerHealthBar;
  ClientData& _clientData;
  ScreenFaderUIPresenter& _screenFader;
};

}  // namespace Zendrik::Game
