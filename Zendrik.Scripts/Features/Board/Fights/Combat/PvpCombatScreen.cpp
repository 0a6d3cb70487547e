#include "Zendrik.Scripts/Features/Board/Fights/Combat/PvpCombatScreen.h"

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Scene/BoardWidgets.h"
#include "Zendrik.Scripts/Interface/HealthBars/HealthBars.h"
#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {
namespace {

const Services<PvpCombatScreenUIPresenter> services;

// The values of the health bar can be set while it is still loading, and are shown as soon as it is there.
class PvpHealthBar : public ICombatScreenHealthBar, public Service {
 public:
  PvpHealthBar(IHealthBarManager& manager, const ICharacterObject& character)
      : _manager(manager), _character(&character) {}
  ~PvpHealthBar() override {
    if (_manager) _manager->DisposeHealthBar(_character);
    ViewDescriptionManager::Release(_look);
  }

  // `chest` is the part of the character's body that the bar follows.
  Awaiter<> Create(Ref<Engine::Object> chest, std::string name, std::int64_t power) {
    _look = co_await ViewDescriptionManager::GetViewDescription<PvpHealthBarViewDescription>("enemy_health_bar");
    if (!_manager->TryGetHealthBar(_character)) {
      co_await _manager->CreateHealthBar(_character, chest, _look->DamageAnimationSpeed, _look->Offset, name, power);
    }
    HealthBarViewModel* const bar = PassValuesToBar();
    if (bar) bar->Open();
  }
  void ShowPower() {
    _showsPower = true;
    PassValuesToBar();
  }

  // Show and Hide do nothing: Create shows the health bar, and it disappears when this object is destroyed.
  void Show() override {}
  void Hide() override {}
  void SetHealth(float health, float maxHealth) override {
    _health = health;
    _maxHealth = maxHealth;
    _showsHealth = true;
    PassValuesToBar();
  }
  void ModifyHealth(float health, float maxHealth) override { SetHealth(health, maxHealth); }

 private:
  // Create calls this again when the bar has been loaded.
  HealthBarViewModel* PassValuesToBar() const {
    HealthBarViewModel* const bar = _manager->TryGetHealthBar(_character);
    if (!bar) return nullptr;
    bar->MaxHealth.SetValue(_maxHealth);
    bar->Health.SetValue(_health);
    bar->SetViewState(_showsHealth, _showsPower);
    return bar;
  }

  ServiceRef<IHealthBarManager> _manager;
  const ICharacterObject* _character;
  Ref<PvpHealthBarViewDescription> _look;
  float _health = 1, _maxHealth = 1;
  bool _showsHealth = false, _showsPower = false;
};

}  // namespace

void PvpCombatScreenUIPresenter::CreatePvpHealthBar(UserCharacterMono& character, const std::string& name,
                                                    std::int64_t power) {
  if (_healthBars.contains(&character)) return;
  auto bar = std::make_unique<PvpHealthBar>(_healthBarManager, character);
  Forget(bar->Create(character.GetBoneTransform("Spine"), name, power));  // loads in the background
  _healthBars.emplace(&character, std::move(bar));
}

void PvpCombatScreenUIPresenter::EnableBar(const ICharacterObject& character) {
  const auto found = _healthBars.find(&character);
  if (found == _healthBars.end()) return;
  auto& bar = static_cast<PvpHealthBar&>(*found->second);  // on this screen, all bars are of this class
  bar.ShowPower();
}

}  // namespace Zendrik::Game
