#pragma once

#include <array>
#include <optional>

#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizationObserverMono.h"

namespace Engine {
class ParticleSystem;
}

namespace Zendrik::Game {

// Shows on the character that a piece of clothing was upgraded. If the piece still looks the same, it lights up. If it
// has got a new look, the new piece appears from the bottom to the top, and replaces the old one.
class ChangeEffectCharacterParts : public Engine::Component, public IChangePartEffect {
 public:
  // Does nothing for an item that isn't worn on the body.
  void PlayUpgradeEffect(std::string_view itemType);
  // Call this before you give the character a new piece of clothing of this type, so that it appears with an effect.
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
  // If another effect is still shown, it ends now.
  void Begin(CharacterContainerMono& container, BodyPartType part, float duration);
  void KeepOldPiece(const CharacterContainerMono& container);
  void ShowDust() const;
  // 0 is the beginning of the effect, and 1 its end.
  void Show(float share) const;
  void End();

  Ref<CharacterCustomizationObserverMono> _observer;
  Color _colorVfx;
  float _upgradeDuration = 0.4f, _changeDuration = 0.7f;
  std::vector<Engine::Vector2> _heights;  // for each BodyPartType: how high above the ground the part begins and ends
  Ref<Engine::ParticleSystem> _dust;

  std::optional<BodyPartType> _readyPart;  // from SetReadyChangeAnimation
  // _part is the piece of clothing on which an effect is shown now, or null. While a new piece replaces an old one,
  // _oldPart is the old one. Otherwise, _oldPart is null.
  Ref<Engine::FigureRenderer> _part, _oldPart;
  Engine::Vector2 _height;
  float _time = 0, _duration = 0;  // in seconds
};

// The explosion when the character stomps on the ground. It consists of several bursts of particles.
struct InventoryExplosionControllerMono : Engine::Component {
  std::vector<Ref<Engine::ParticleSystem>> ParticleSystems;
  Engine::Vector3 Offset;

  void Play(const Engine::Vector3& position);
  float Duration() const;

  static void DeclareFields(Framework::Fields<InventoryExplosionControllerMono> fields);
};

}  // namespace Zendrik::Game
