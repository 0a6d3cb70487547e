#include "Zendrik.Scripts/Features/Board/Fights/Combat/CombatScreen.h"

#include <fmt/format.h>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Image.h"
#include "Engine/Log/Logger.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Tweens/LookTweens.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/EnemyHealthBar.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/PlayerHealthBar.h"
#include "Zendrik.Scripts/Interface/Dialogs/ScreenFaderUIPresenter.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

namespace Zendrik::Game {
namespace {

const Register<CombatScreenUIView> classes;
const Services<LandingCombatScreenUIPresenter> services;

}  // namespace

// For the warning, `verb` says what the caller wanted to do.
ICombatScreenHealthBar* CombatScreenUIPresenter::FindBar(ICharacterObject& character, std::string_view verb) const {
  const auto found = _healthBars.find(&character);
  if (found != _healthBars.end()) return found->second.get();
  Engine::Logger::LogWarning(fmt::format("Trying {0} health for {1}, but health bar not found.", verb,
                                         character.LandingObjectTransform().Name()));
  return nullptr;
}

void CombatScreenUIPresenter::SetHealth(ICharacterObject& character, std::int64_t health, std::int64_t maxHealth) {
  ICombatScreenHealthBar* const bar = FindBar(character, "set");
  if (bar) bar->SetHealth(static_cast<float>(health), static_cast<float>(maxHealth));
}

void CombatScreenUIPresenter::ModifyHealth(ICharacterObject& character, std::int64_t health, std::int64_t maxHealth) {
  ICombatScreenHealthBar* const bar = FindBar(character, "modify");
  if (!bar) return;
  bar->Show();  // an enemy's health bar is hidden until the first hit
  bar->ModifyHealth(static_cast<float>(health), static_cast<float>(maxHealth));
}

void CombatScreenUIPresenter::ClearHealthBars() {
  for (const auto& [character, bar] : std::exchange(_healthBars, {})) bar->Hide();
}

std::vector<Ref<DataBinding::TweenAnimation>> CombatScreenUIPresenter::TweenAnimations() const {
  if (!View()) return {};
  return View()->TweenAnimations;
}

void CombatScreenUIPresenter::HideView(bool useAnimation, Completion completion) {
  ClearHealthBars();
  SingletonUIPresenter::HideView(useAnimation, std::move(completion));
}

void CombatScreenUIPresenter::OnDispose() {
  ClearHealthBars();
  SingletonUIPresenter::OnDispose();
}

void LandingCombatScreenUIPresenter::ShowView(bool useAnimation, Completion completion) {
  _playerHealthBar.Show();
  CombatScreenUIPresenter::ShowView(useAnimation, std::move(completion));
}

// The player's health bar stays a little longer and fills up, unless everything has to be hidden at once.
void LandingCombatScreenUIPresenter::HideView(bool useAnimation, Completion completion) {
  const bool canFillUp = useAnimation && _playerHealthBar.IsShowed();
  if (canFillUp) {
    _playerHealthBar.PlayHealthRestore();  // hides the health bar when it is full
  } else if (!_playerHealthBar.IsDisposed()) {
    _playerHealthBar.Hide();
  }
  CombatScreenUIPresenter::HideView(useAnimation, std::move(completion));
}

void LandingCombatScreenUIPresenter::CreatePveHealthBar(ICharacterObject& character, bool increasedHpBar, std::int64_t,
                                                        const Vector3& additionalOffset) {
  if (!View() || _healthBars.contains(&character)) return;

  Engine::Object& object = View()->Root->AddChild(View()->HealthBarTemplate->Owner().Clone());
  auto& view = *object.Find<HealthBarUIView>();
  auto bar = std::make_unique<HealthBarUIPresenter>();
  bar->SetView(view);
  bar->Hide();                                                      // until the enemy is hit for the first time
  view.Init(character.LandingObjectTransform(), additionalOffset);  // lets the bar follow the enemy
  view.SetSize(increasedHpBar);
  _healthBars.emplace(&character, std::move(bar));
}

void LandingCombatScreenUIPresenter::ShowZombieName(std::string_view term) {
  View()->ZombieName->SetTerm(std::string(term));
  View()->ZombieNameRoot->SetActive(true);
}

// While the camera introduces an enemy, the lower edge of the screen glows. For a boss, the upper edge glows, too.
void LandingCombatScreenUIPresenter::SetBossFlag(bool isBoss) {
  const CombatScreenUIView& view = *View();
  const Color& color = isBoss ? view.BottomGlowBossColor : view.BottomGlowNormalColor;
  view.BottomGlow->SetColor(color);
  view.FrontGlowTween->To = color.A;  // this animation lets the lower edge glow up to the alpha of its colour
  view.TopGlow->SetActive(isBoss);
}

void LandingCombatScreenUIPresenter::HideZombieName() {
  if (View()) View()->ZombieNameRoot->SetActive(false);
}

Awaiter<> LandingCombatScreenUIPresenter::StateActivateAsync(CancellationToken token) {
  // PvpHealth is the health that a fight against another player has left. Without such a fight, it is -1.
  const bool comesFromPvp = _clientData.PvpHealth != -1;
  if (comesFromPvp) Forget(ShowPlayerHealthAfterPvp(std::move(token)));
  return Framework::ToAsync();
}

Awaiter<> LandingCombatScreenUIPresenter::ShowPlayerHealthAfterPvp(CancellationToken token) {
  while (!_screenFader.FadeIsComplete()) co_await Engine::NextFrame(token);
  co_await _playerHealthBar.ShowRestoreAfterPvp(_clientData.PvpHealth);
  _clientData.PvpHealth = -1;
}

}  // namespace Zendrik::Game
