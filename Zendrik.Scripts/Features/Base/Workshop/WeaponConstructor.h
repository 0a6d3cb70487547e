#pragma once

#include <vector>

#include "Zendrik.Scripts/Features/Base/Scene/BuilderSceneRootBase.h"

namespace DataBinding {
class TweenAnimation;
}
namespace Engine {
class ParticleSystem;
}

// The model of a weapon that the player is making. With each upgrade, a new part flies into its place.
namespace Zendrik::Game {

// One part of a weapon.
class WeaponConstructorAbstractPartMono : public Engine::Component {
 public:
  Ref<Engine::Object> CameraAlignment;  // where the root of the camera's arm goes to show this part

  // Takes the part off the weapon.
  virtual void SetStartPosition() {}
  virtual void StartPartAnimation(bool /*immediately*/) {}

  static constexpr Members<&WeaponConstructorAbstractPartMono::CameraAlignment> DeclareFields;
};

// A part that is there from the start.
struct WeaponConstructorMainPartMono : WeaponConstructorAbstractPartMono {};

// Several parts that come together.
class WeaponConstructorCompositePartMono : public WeaponConstructorAbstractPartMono {
 public:
  std::vector<Ref<WeaponConstructorAbstractPartMono>> AdditionalParts;

  void SetStartPosition() override;
  void StartPartAnimation(bool immediately) override;

  static constexpr MembersAfter<WeaponConstructorAbstractPartMono, &WeaponConstructorCompositePartMono::AdditionalParts>
      DeclareFields;
};

// A part that flies into its place.
class WeaponConstructorSimplePartMono : public WeaponConstructorAbstractPartMono {
 public:
  Ref<Engine::Object> PartMesh;
  Ref<DataBinding::TweenAnimation> PartAnimation;
  // FinalEffects and ImpactParticles are played when the part has reached its place.
  std::vector<Ref<DataBinding::TweenAnimation>> FinalEffects;
  Ref<Engine::ParticleSystem> ImpactParticles;

  void SetStartPosition() override;
  void StartPartAnimation(bool immediately) override;
  static void DeclareFields(Framework::Fields<WeaponConstructorSimplePartMono> fields);

 protected:
  virtual void OnArrived() {}

 private:
  void StartFinalEffect();
};

// A part that replaces other parts of the weapon, which disappear when this part has reached its place.
class WeaponConstructorGradePartMono : public WeaponConstructorSimplePartMono {
 public:
  std::vector<Ref<Engine::Object>> ReplaceParts;

  static void DeclareFields(Framework::Fields<WeaponConstructorGradePartMono> fields);

 private:
  void OnArrived() override;
};

// All parts of a weapon. This component lies on the root of the weapon's model.
struct WeaponConstructorPartsGroupMono : Engine::Component {
  std::vector<Ref<WeaponConstructorAbstractPartMono>> WeaponParts;  // the first part belongs to grade 1
  Ref<Engine::Object> WeaponObject;                                 // shown by SetWeapon, which takes all parts off
  Ref<Engine::Object> FinalCameraAngle;
  Ref<DataBinding::TweenAnimation> CompleeteAnimation;  // celebrates the finished weapon

  WeaponConstructorAbstractPartMono* Part(int index) const;  // null if there is none
  static void DeclareFields(Framework::Fields<WeaponConstructorPartsGroupMono> fields);
};

// Holds the weapon that lies on the bench.
class WeaponConstructorMono : public Engine::Component, public IBuilderObject {
 public:
  Ref<WeaponConstructorPartsGroupMono> CurrentWeaponConstructor;

  void SetWeapon(WeaponConstructorPartsGroupMono& weapon);
  // Shows a new part of the weapon. If `immediately` is true, all earlier parts are shown too.
  void CardUpgraded(int, int, int partIndex, bool immediately, bool, bool) override;
  void Completed(int, bool) override;

 private:
  bool HasWeapon() const;
};

}  // namespace Zendrik::Game
