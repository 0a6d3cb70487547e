/*
 * Keeps a health bar over a character's head, filed in a map under that character. The caller
 * changes the view model that CreateHealthBar returns, and the bindings carry new values into the
 * texts and images. Animation and position don't come from bindings: StateTick triggers
 * UpdateViewField on the shown bars, and the view then moves its bars and follows its target.
 */
#include "Zendrik.Scripts/Interface/HealthBars/HealthBars.h"

#include <fmt/format.h>

#include <cmath>

#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"

namespace Zendrik::Game {
namespace {

const Register<HealthBarUIComponent> classes;
const Services<HealthBarUIFactory, HealthBarManager<PvpState>> services;

}  // namespace

void HealthBarViewModel::SetViewState(bool isVisibleHp, bool isVisiblePower) {
  VisibleHp.SetValue(isVisibleHp);
  VisiblePower.SetValue(isVisiblePower);
}

void HealthBarUIComponent::DeclareFields(Framework::Fields<HealthBarUIComponent> fields) {
  using Self = HealthBarUIComponent;
  Framework::Members<&Self::DamageImage, &Self::HealthImage, &Self::Nickname, &Self::Power, &Self::HealthTitle,
                     &Self::HealthState, &Self::PowerState>()(fields);
}

void HealthBarView::BindViewModel() {
  _following.SetFollower(Engine::Rectangle::Of(Instance().Owner()));

  Follow(ViewModel().VisibleHp, Instance().HealthState);
  Follow(ViewModel().VisiblePower, Instance().PowerState);
  Follow(ViewModel().Nickname, Instance().Nickname);
  Follow(ViewModel().Power, [this](std::int64_t power) { Instance().Power->SetText(std::to_string(power)); });
  Follow(ViewModel().Health, [this](float) { ShowHealth(); });
  Follow(ViewModel().MaxHealth, [this](float) { ShowHealth(); });

  // UpdateViewField is called in each frame.
  Listen(ViewModel().UpdateViewField, [this] {
    // The speed is a plain field without a change event, so it is read afresh in each frame.
    _bars.SetSpeed(ViewModel().DmgAnimationSpeed);
    _bars.Animate();
    Reposition();
  });
}

// Called when the health bar is shown.
void HealthBarView::Activate() {
  ActivationView::Activate();
  // StateTick passes over hidden bars, so the position may be out of date by now.
  Reposition();
  const float maxHealth = ViewModel().MaxHealth.Value();
  // SetProgress moves both bars at once, so no old damage is played back on showing: 30 of 120
  // puts both at 0.25. Without a maximum the bar starts full, which also avoids dividing by zero.
  _bars.SetProgress(maxHealth != 0 ? ViewModel().Health.Value() / maxHealth : 1);
}

void HealthBarView::ShowHealth() {
  const float health = ViewModel().Health.Value();
  const float maxHealth = ViewModel().MaxHealth.Value();
  if (maxHealth == 0) return;  // it isn't set yet
  // After a drop from 80 to 50 of 100, the front bar jumps to 0.5 and the damage bar starts
  // shrinking from 0.8.
  _bars.ModifyProgress(health / maxHealth);
  Instance().HealthTitle->SetText(fmt::format("{}/{}", std::llrint(health), std::llrint(maxHealth)));
}

void HealthBarView::Reposition() {
  _following.SetTarget(ViewModel().FollowTarget).SetOffset(ViewModel().Offset).Reposition();
}

Awaiter<HealthBarViewModel*> IHealthBarManager::CreateHealthBar(const ICharacterObject* character,
                                                                Ref<Engine::Object> followTarget,
                                                                float dmgAnimationSpeed, Engine::Vector3 offset,
                                                                std::string name, std::int64_t power) {
  const auto bar = std::make_shared<Bar>();  // shared, because DisposeHealthBar may be called while it is loading
  // Entered before the load, so that TryGetHealthBar and DisposeHealthBar already find the bar
  // while its view is missing.
  const bool isNew = _bars.emplace(character, bar).second;
  if (!isNew) throw Framework::DuplicateKeyError();
  bar->ViewModel.Nickname.SetValue(std::move(name));
  bar->ViewModel.Power.SetValue(power);
  bar->ViewModel.FollowTarget = followTarget;
  bar->ViewModel.DmgAnimationSpeed = dmgAnimationSpeed;
  bar->ViewModel.Offset = offset;
  bar->View = co_await _factory.CreateAsync(bar->ViewModel);

  // During the load, DisposeHealthBar may have been called, and the character may even have got a new health bar.
  const bool isStillUsed = TryGetHealthBar(character) == &bar->ViewModel;
  // The addresses are compared, since a replacement for the same character has a view model of its
  // own. The returned pointer is valid only until DisposeHealthBar erases the entry.
  co_return isStillUsed ? &bar->ViewModel : nullptr;
}

HealthBarViewModel* IHealthBarManager::TryGetHealthBar(const ICharacterObject* character) const {
  const auto found = _bars.find(character);
  return found == _bars.end() ? nullptr : &found->second->ViewModel;
}

void IHealthBarManager::StateTick() {
  for (const auto& [character, bar] : _bars) {
    if (bar->ViewModel.IsShown().Value()) bar->ViewModel.UpdateView();
  }
}

}  // namespace Zendrik::Game
