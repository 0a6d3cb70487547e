#pragma once

#include <array>
#include <optional>

#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizationObserverMono.h"

namespace Engine {
class ParticleSystem;
}

namespace Zendrik::Game {

// What an upgrade does to the character. A piece that stays lights up; a new one grows over the old from below. Both
// are values in the renderers' own blocks (Engine/Figures/Figure.h), so no material has to be put back.
class ChangeEffectCharacterParts : public Engine::Component, public IChangePartEffect {
 public:
  // Both pass over what is not worn on the body.
  void PlayUpgradeEffect(std::string_view itemType);
  // For the next change of that item's look.
  void SetReadyChangeAnimation(std::string_view itemType);

  bool IsReadyChangeAnimation() const override { return _readyPart.has_value(); }
  float AnimationDuration() const override { return _changeDuration; }
  void PrepareChangePart(CharacterContainerMono& container, BodyPartType part) override;
  void AfterChangePart() override {}

  void OnEnabled() override { _observer->ChangePartEffect = this; }
  void OnDisabled() override;
  void Update() override;

  static void DeclareFields(Framework::Fields<ChangeEffectCharacterParts> fields);

 private:
  void Begin(CharacterContainerMono& container, BodyPartType part, float duration);
  void Show(float share) const;
  void End();

  Ref<CharacterCustomizationObserverMono> _observer;
  Color _colorVfx;
  float _upgradeDuration = 0.4f, _changeDuration = 0.7f;
  std::vector<Engine::Vector2> _heights;  // in the world, by BodyPartType: where the part begins and ends
  Ref<Engine::ParticleSystem> _dust;

  std::optional<BodyPartType> _readyPart;
  Ref<Engine::FigureRenderer> _part, _oldPart;  // of the effect that plays; an upgrade has no old one
  Engine::Vector2 _height;
  float _time = 0, _duration = 0;
};

// Bursts of particles that go off together, at a place in the world.
struct InventoryExplosionControllerMono : Engine::Component {
  std::vector<Ref<Engine::ParticleSystem>> ParticleSystems;
  Engine::Vector3 Offset;

  void Play(const Engine::Vector3& position);
  // That of the longest.
  float Duration() const;

  static void DeclareFields(Framework::Fields<InventoryExplosionControllerMono> fields);
};

}  // namespace Zendrik::Game
