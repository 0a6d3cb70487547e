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
  if (!part || _oldPart) return;
  const auto& model = _observer->Genders.at(static_cast<std::size_t>(_observer->CurrentGender));
  Begin(*model->CharacterContainer, *part, _upgradeDuration);
}

void ChangeEffectCharacterParts::SetReadyChangeAnimation(std::string_view itemType) {
  _readyPart = PartThatWears(itemType);
}

void ChangeEffectCharacterParts::PrepareChangePart(CharacterContainerMono& container, BodyPartType part) {
  // Hair and beard are put on anew with every change.
  if (part != _readyPart) return;
  _readyPart.reset();
  Begin(container, part, _changeDuration);
  _oldPart = container.CharacterSecondParts.front();
  _oldPart->SharedMesh = _part->SharedMesh;
  _oldPart->SharedMaterial = _part->SharedMaterial;
  _part->PropertyBlock.SetFloat("_Side", 1);
  Show(0);
  _dust->Owner().SetPosition({0, (_height.X + _height.Y) / 2, 0});
  _dust->Play();
}

void ChangeEffectCharacterParts::Begin(CharacterContainerMono& container, BodyPartType part, float duration) {
  End();
  _part = container.CharacterParts.at(static_cast<std::size_t>(part));
  _height = _heights.at(static_cast<std::size_t>(part));
  _time = 0;
  _duration = duration;
}

void ChangeEffectCharacterParts::Update() {
  if (!_part) return;
  _time += Engine::Time::Delta();
  _time < _duration ? Show(_time / _duration) : End();
}

void ChangeEffectCharacterParts::Show(float share) const {
  Color glow = _colorVfx;
  glow.A *= std::sin(share * std::numbers::pi_v<float>);
  _part->PropertyBlock.SetColor("_FresnelColor", glow);
  if (!_oldPart) return;
  for (const auto& one : {_part, _oldPart})
    one->PropertyBlock.SetFloat("_ClipLevel", std::lerp(_height.X, _height.Y, share));
}

void ChangeEffectCharacterParts::End() {
  if (_part) _part->PropertyBlock.Clear();
  if (_oldPart) _oldPart->SharedMesh = nullptr;
  _part = _oldPart = nullptr;
}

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
