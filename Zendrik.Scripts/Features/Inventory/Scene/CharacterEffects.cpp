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

// Returns the part of the body on which an item of this type is worn. Returns nothing if it isn't worn on the body.
std::optional<BodyPartType> PartThatWears(std::string_view itemType) {
  for (const auto& [part, type] : Shared::BodyPartMap) {
    if (type == itemType) return part;
  }
  return std::nullopt;
}

}  // namespace

// Lists the members that the game's JSON files can set.
void ChangeEffectCharacterParts::DeclareFields(Framework::Fields<ChangeEffectCharacterParts> fields) {
  using Self = ChangeEffectCharacterParts;
  fields("Observer", &Self::_observer);
  fields("ColorVfx", &Self::_colorVfx);
  fields("UpgradeDuration", &Self::_upgradeDuration);
  fields("ChangeDuration", &Self::_changeDuration);
  fields("HeightBodyPartEffect", &Self::_heights);
  fields("Dust", &Self::_dust);
}

// Called when the player has upgraded an item that looks the same as before. Lets it light up on the character.
void ChangeEffectCharacterParts::PlayUpgradeEffect(std::string_view itemType) {
  const std::optional<BodyPartType> part = PartThatWears(itemType);
  if (!part || _oldPart) return;  // while a new piece of clothing appears, an upgrade isn't shown
  const auto& model = _observer->Genders.at(static_cast<std::size_t>(_observer->CurrentGender));
  Begin(*model->CharacterContainer, *part, _upgradeDuration);
}

// Called when an item has got a new look, just before the character wears it. Remembers on which part of the body
// PrepareChangePart has to show the effect.
void ChangeEffectCharacterParts::SetReadyChangeAnimation(std::string_view itemType) {
  _readyPart = PartThatWears(itemType);
}

// Called just before a part of the character's body changes, for example because the character gets a new hat. Begins
// the effect in which the new piece of clothing replaces the old one from the bottom to the top.
void ChangeEffectCharacterParts::PrepareChangePart(CharacterContainerMono& container, BodyPartType part) {
  // A new hat also changes the hair and the beard, so this function is called for them too. But only the hat gets the
  // effect: SetReadyChangeAnimation has stored it in _readyPart.
  const bool getsEffect = part == _readyPart;
  if (!getsEffect) return;
  _readyPart.reset();

  Begin(container, part, _changeDuration);
  KeepOldPiece(container);
  Show(0);  // at the beginning, only the old piece can be seen
  ShowDust();
}

// Keeps the old piece of clothing visible while the new one replaces it from the bottom to the top. The renderer
// `_part` gets the new piece in a moment, so a second renderer (_oldPart) shows the old one.
void ChangeEffectCharacterParts::KeepOldPiece(const CharacterContainerMono& container) {
  _oldPart = container.CharacterSecondParts.front();
  _oldPart->SharedMesh = _part->SharedMesh;
  _oldPart->SharedMaterial = _part->SharedMaterial;

  // During the effect, a border moves up. Let `_part` draw the new piece only below this border. _oldPart draws the old
  // piece above it.
  _part->PropertyBlock.SetFloat("_Side", 1);
}

// Lets some dust appear in the middle of the part of the body that gets the effect.
void ChangeEffectCharacterParts::ShowDust() const {
  const float middle = (_height.X + _height.Y) / 2;
  _dust->Owner().SetPosition({0, middle, 0});
  _dust->Play();
}

// Begins an effect on a part of the character's body, which lasts for `duration` seconds. An earlier effect that is
// still shown ends now. Update then shows the effect.
void ChangeEffectCharacterParts::Begin(CharacterContainerMono& container, BodyPartType part, float duration) {
  End();
  _part = container.CharacterParts.at(static_cast<std::size_t>(part));
  _height = _heights.at(static_cast<std::size_t>(part));  // where this part of the body begins and ends
  _time = 0;
  _duration = duration;
}

// Called in each frame. Lets the effect on the character's clothes go on, and ends it when its time is over.
void ChangeEffectCharacterParts::Update() {
  if (!_part) return;  // no effect is shown
  _time += Engine::Time::Delta();
  if (_time < _duration) {
    Show(_time / _duration);
  } else {
    End();
  }
}

// Shows the effect on a piece of clothing as it is at this moment: `share` is 0 at the beginning of the effect, and 1
// at its end.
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

// Ends the effect, and removes the old piece of clothing if there is one.
void ChangeEffectCharacterParts::End() {
  if (_part) _part->PropertyBlock.Clear();
  if (_oldPart) _oldPart->SharedMesh = nullptr;
  _part = nullptr;
  _oldPart = nullptr;
}

// Called when the player leaves the inventory. The character then changes clothes without an effect.
void ChangeEffectCharacterParts::OnDisabled() {
  End();
  _readyPart.reset();
  if (_observer) _observer->ChangePartEffect = nullptr;
}

// Shows the explosion at this place, such as where the character has stomped on the ground.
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
