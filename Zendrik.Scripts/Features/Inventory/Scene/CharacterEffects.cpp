#include "Zendrik.Scripts/Features/Inventory/Scene/CharacterEffects.h"

#include <cmath>
#include <numbers>

#include "Engine/Figures/Figure.h"
#include "Engine/Objects/Object.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Orvane.Local.Shared/Customization/BodyParts.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ChangeEffectCharacterParts, InventoryExplosionControllerMono> classes;

std::optional<BodyPartType> PartThatWears(std::string_view itemType) {
  for (const auto& [part, type] : Shared::BodyPartMap) {
    if (type == itemType) return part;
  }
  return std::nullopt;
}

}  // namespace

void ChangeEffectCharacterParts::DeclareFields(Framework::Fields<ChangeEffectCharacterParts> fields) {
  using Self = ChangeEffectCharacterParts;
  fields("Observer", &Self::_observer);
  fields("ColorVfx", &Self::_colorVfx);
  fields("UpgradeDuration", &Self::_upgradeDuration);
  fields("ChangeDuration", &Self::_changeDuration);
  fields("HeightBodyPartEffect", &Self::_heights);
  fields("Dust", &Self::_dust);
}

void ChangeEffectCharacterParts::PlayUpgradeEffect(std::string_view itemType) {
  const std::optional<BodyPartType> part = PartThatWears(itemType);
  if (!part || _oldPart) return;  // while a new piece of clothing appears, an upgrade isn't shown
  const auto& model = _observer->Genders.at(static_cast<std::size_t>(_observer->CurrentGender));
  Begin(*model->CharacterContainer, *part, _upgradeDuration);
}

// PrepareChangePart will show the effect on this part of the body.
void ChangeEffectCharacterParts::SetReadyChangeAnimation(std::string_view itemType) {
  _readyPart = PartThatWears(itemType);
}

// Called just before a part of the character's body changes, for example because the character gets a new hat.
void ChangeEffectCharacterParts::PrepareChangePart(CharacterContainerMono& container, BodyPartType part) {
  // A new hat also changes the hair and the beard, but only the hat gets the effect. SetReadyChangeAnimation has stored
  // it in _readyPart.
  const bool getsEffect = part == _readyPart;
  if (!getsEffect) return;
  _readyPart.reset();

  Begin(container, part, _changeDuration);
  KeepOldPiece(container);
  Show(0);  // at the beginning, only the old piece can be seen
  ShowDust();
}

// Keeps the old piece of clothing visible while the new one replaces it. The renderer `_part` gets the new piece in a
// moment, so a second renderer (_oldPart) shows the old one.
void ChangeEffectCharacterParts::KeepOldPiece(const CharacterContainerMono& container) {
  _oldPart = container.CharacterSecondParts.front();
  _oldPart->SharedMesh = _part->SharedMesh;
  _oldPart->SharedMaterial = _part->SharedMaterial;

  // During the effect, a border moves up. Let `_part` draw the new piece only below this border. _oldPart draws the old
  // piece above it.
  _part->PropertyBlock.SetFloat("_Side", 1);
}

void ChangeEffectCharacterParts::ShowDust() const {
  const float middle = (_height.X + _height.Y) / 2;
  _dust->Owner().SetPosition({0, middle, 0});
  _dust->Play();
}

// Begins an effect on a piece of clothing: it lights up, or a new piece replaces it from the bottom to the top. Update
// shows the effect.
void ChangeEffectCharacterParts::Begin(CharacterContainerMono& container, BodyPartType part, float duration) {
  End();
  _part = container.CharacterParts.at(static_cast<std::size_t>(part));
  _height = _heights.at(static_cast<std::size_t>(part));  // where this part of the body begins and ends
  _time = 0;
  _duration = duration;
}

void ChangeEffectCharacterParts::Update() {
  if (!_part) return;  // no effect is shown
  _time += Engine::Time::Delta();
  if (_time < _duration) {
    Show(_time / _duration);
  } else {
    End();
  }
}

// `share` is 0 at the beginning of the effect, and 1 at its end.
void ChangeEffectCharacterParts::Show(float share) const {
  // The piece of clothing lights up, is brightest in the middle of the effect, and fades again.
  Color glow = _colorVfx;
  glow.A *= std::sin(share * std::numbers::pi_v<float>);
  _part->PropertyBlock.SetColor("_FresnelColor", glow);
  if (!_oldPart) return;  // the piece has only been upgraded, and wasn't replaced by another one

  // The new piece is drawn below a border, and the old one above it. The border moves up from the lower end of this
  // part of the body (_height.X) to its upper end (_height.Y), until only the new piece can be seen.
  const float border = std::lerp(_height.X, _height.Y, share);
  for (const auto& renderer : {_part, _oldPart}) renderer->PropertyBlock.SetFloat("_ClipLevel", border);
}

void ChangeEffectCharacterParts::End() {
  if (_part) _part->PropertyBlock.Clear();
  if (_oldPart) _oldPart->SharedMesh = nullptr;
  _part = nullptr;
  _oldPart = nullptr;
}

// The character then changes clothes without an effect.
void ChangeEffectCharacterParts::OnDisabled() {
  End();
  _readyPart.reset();
  if (_observer) _observer->ChangePartEffect = nullptr;
}

void InventoryExplosionControllerMono::Play(const Engine::Vector3& position) {
  Owner().SetPosition(position + Offset);
  for (const auto& particles : ParticleSystems) particles->Play();
}

float InventoryExplosionControllerMono::Duration() const {
  float longest = 0;
  for (const auto& particles : ParticleSystems) longest = std::max(longest, particles->Duration);
  return longest;
}

void InventoryExplosionControllerMono::DeclareFields(Framework::Fields<InventoryExplosionControllerMono> fields) {
  using Self = InventoryExplosionControllerMono;
  Members<&Self::ParticleSystems, &Self::Offset>()(fields);
}

}  // namespace Zendrik::Game
