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

// Returns the character's health bar. If there is none, logs a warning and returns null. `verb` says in the warning
// what the caller wanted to do with the health: "set" or "modify".
ICombatScreenHealthBar* CombatScreenUIPresenter::FindBar(ICharacterObject& character, std::string_view verb) const {
  const auto found = _healthBars.find(&character);
  if (found != _healthBars.end()) return found->second.get();
  Engine::Logger::LogWarning(fmt::format("Trying {0} health for {1}, but health bar not found.", verb,
                                         character.LandingObjectTransform().Name()));
  return nullptr;
}

// Shows this health in the character's health bar at once.
void CombatScreenUIPresenter::SetHealth(ICharacterObject& character, std::int64_t health, std::int64_t maxHealth) {
  ICombatScreenHealthBar* const bar = FindBar(character, "set");
  if (bar) bar->SetHealth(static_cast<float>(health), static_cast<float>(maxHealth));
}

// Called when the character was hit: lets its health bar shrink to this health.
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

// Hides the screen after a fight. The player's health bar stays a little longer and fills up, unless everything has to
// be hidden at once (without `useAnimation`).
void LandingCombatScreenUIPresenter::HideView(bool useAnimation, Completion completion) {
  const bool canFillUp = useAnimation && _playerHealthBar.IsShowed();
  if (canFillUp) {
    _playerHealthBar.PlayHealthRestore();  // hides the health bar when it is full
  } else if (!_playerHealthBar.IsDisposed()) {
    _playerHealthBar.Hide();
  }
  CombatScreenUIPresenter::HideView(useAnimation, std::move(completion));
}

// Adds a health bar over an enemy. It stays hidden until the enemy is hit. `increasedHpBar` makes it larger, for a
// boss.
void LandingCombatScreenUIPresenter::CreatePveHealthBar(ICharacterObject& character, bool increasedHpBar, std::int64_t,
                                                        const Vector3& additionalOffset) {
  if (!View() || _healthBars.contains(&character)) return;

  // Copy the template of a health bar, and let the copy follow the enemy on the screen.
  Engine::Object& object = View()->Root->AddChild(View()->HealthBarTemplate->Owner().Clone());
  auto& view = *object.Find<HealthBarUIView>();
  auto bar = std::make_unique<HealthBarUIPresenter>();
  bar->SetView(view);
  bar->Hide();
  view.Init(character.LandingObjectTransform(), additionalOffset);
  view.SetSize(increasedHpBar);
  _healthBars.emplace(&character, std::move(bar));
}

void LandingCombatScreenUIPresenter::ShowZombieName(std::string_view term) {
  View()->ZombieName->SetTerm(std::string(term));
  View()->ZombieNameRoot->SetActive(true);
}

// While the camera introduces an enemy, the lower edge of the screen glows. For a boss, the glow has another colour,
// and the upper edge glows, too.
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

// Called when the player enters the board. If the player comes from a fight against another player, shows how much
// health is left.
Awaiter<> LandingCombatScreenUIPresenter::StateActivateAsync(CancellationToken token) {
  // PvpHealth is the health that a fight against another player has left. Without such a fight, it is -1.
  const bool comesFromPvp = _clientData.PvpHealth != -1;
  if (comesFromPvp) Forget(ShowPlayerHealthAfterPvp(std::move(token)));
  return Framework::ToAsync();
}

// Waits until the board can be seen, and then shows how much health the fight against another player has left.
Awaiter<> LandingCombatScreenUIPresenter::ShowPlayerHealthAfterPvp(CancellationToken token) {
  while (!_screenFader.FadeIsComplete()) co_await Engine::NextFrame(token);
  co_await _playerHealthBar.ShowRestoreAfterPvp(_clientData.PvpHealth);
  _clientData.PvpHealth = -1;
}

}  // namespace Zendrik::Game
