#pragma once

#include <map>
#include <memory>
#include <string>

#include "Zendrik.Scripts/Interface/Components/FollowingComponent.h"
#include "Zendrik.Scripts/Interface/HealthBars/AnimatedProgress.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

// Health bars over the heads of the characters in a duel.
namespace Zendrik::Game {

class ICharacterObject;

struct HealthBarViewModel : ViewModel<> {
  Property<bool> VisibleHp, VisiblePower;
  Property<float> Health, MaxHealth;
  Property<std::string> Nickname;
  Property<std::int64_t> Power;
  Ref<Engine::Object> FollowTarget;
  Engine::Vector3 Offset;       // the distance from FollowTarget to the bar, in the world
  float DmgAnimationSpeed = 0;  // see AnimatedProgressComponent::SetSpeed
  Trigger UpdateViewField;

  void SetViewState(bool isVisibleHp, bool isVisiblePower);
  void UpdateView() { UpdateViewField.Call(); }  // call this in each frame
};

struct HealthBarUIComponent : ViewComponent {
  Ref<Engine::Image> DamageImage, HealthImage;
  Ref<Engine::Text> Nickname, Power, HealthTitle;
  Ref<Engine::Object> HealthState, PowerState;

  static void DeclareFields(Framework::Fields<HealthBarUIComponent> fields);
};

class HealthBarView : public ActivationView<HealthBarViewModel, HealthBarUIComponent> {
 public:
  using ActivationView::ActivationView;

 private:
  void BindViewModel() override;
  void Activate() override;
  void ShowHealth();
  void Reposition();

  AnimatedProgressComponent _bars{Instance().HealthImage, Instance().DamageImage};
  FollowingComponent _following;
};

struct HealthBarUIFactory : ViewFactory<HealthBarUIComponent, HealthBarViewModel, HealthBarView> {};

class IHealthBarManager : public virtual Hooks::StateTickable {
 public:
  explicit IHealthBarManager(HealthBarUIFactory& factory) : _factory(factory) {}

  // The new health bar isn't shown yet. Returns null if DisposeHealthBar was called while it was loading.
  Awaiter<HealthBarViewModel*> CreateHealthBar(const ICharacterObject* character, Ref<Engine::Object> followTarget,
                                               float dmgAnimationSpeed, Engine::Vector3 offset, std::string name,
                                               std::int64_t power);
  void DisposeHealthBar(const ICharacterObject* character) { _bars.erase(character); }
  HealthBarViewModel* TryGetHealthBar(const ICharacterObject* character) const;

  void StateTick() override;

 private:
  struct Bar {
    HealthBarViewModel ViewModel;
    std::unique_ptr<HealthBarView> View;
  };

  HealthBarUIFactory& _factory;
  std::map<const ICharacterObject*, std::shared_ptr<Bar>> _bars;
};

// Moves the health bars only while the game is in the state TState.
template <class TState>
struct HealthBarManager : IHealthBarManager, IStateTickable<TState> {
  explicit HealthBarManager(HealthBarUIFactory& factory) : IHealthBarManager(factory) {}
};

}  // namespace Zendrik::Game
