#pragma once

#include <vector>

#include "Zendrik.Scripts/Features/Base/Scene/BuilderSceneRootBase.h"

namespace DataBinding {
class TweenAnimation;
}
namespace Engine {
class ParticleSystem;
}

// A weapon on the bench: a part for each grade, which flies into its place.
namespace Zendrik::Game {

class WeaponConstructorAbstractPartMono : public Engine::Component {
 public:
  Ref<Engine::Object> CameraAlignment;  // where the camera's root goes for it

  virtual void SetStartPosition() {}
  virtual void StartPartAnimation(bool /*immediately*/) {}

  static constexpr Members<&WeaponConstructorAbstractPartMono::CameraAlignment> DeclareFields;
};

// One that is there from the start.
struct WeaponConstructorMainPartMono : WeaponConstructorAbstractPartMono {};

class WeaponConstructorCompositePartMono : public WeaponConstructorAbstractPartMono {
 public:
  std::vector<Ref<WeaponConstructorAbstractPartMono>> AdditionalParts;

  void SetStartPosition() override;
  void StartPartAnimation(bool immediately) override;

  static constexpr MembersAfter<WeaponConstructorAbstractPartMono, &WeaponConstructorCompositePartMono::AdditionalParts>
      DeclareFields;
};

class WeaponConstructorSimplePartMono : public WeaponConstructorAbstractPartMono {
 public:
  Ref<Engine::Object> PartMesh;
  Ref<DataBinding::TweenAnimation> PartAnimation;
  // Played when it has arrived.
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

// Takes the place of others.
class WeaponConstructorGradePartMono : public WeaponConstructorSimplePartMono {
 public:
  std::vector<Ref<Engine::Object>> ReplaceParts;

  static void DeclareFields(Framework::Fields<WeaponConstructorGradePartMono> fields);

 private:
  void OnArrived() override;
};

// On the root of a weapon's model.
struct WeaponConstructorPartsGroupMono : Engine::Component {
  std::vector<Ref<WeaponConstructorAbstractPartMono>> WeaponParts;  // the first comes with grade 1
  Ref<Engine::Object> WeaponObject;                                 // hidden until its parts have been taken off
  Ref<Engine::Object> FinalCameraAngle;
  Ref<DataBinding::TweenAnimation> CompleeteAnimation;

  // Null for one that it doesn't have.
  WeaponConstructorAbstractPartMono* Part(int index) const;
  static void DeclareFields(Framework::Fields<WeaponConstructorPartsGroupMono> fields);
};

class WeaponConstructorMono : public Engine::Component, public IBuilderObject {
 public:
  Ref<WeaponConstructorPartsGroupMono> CurrentWeaponConstructor;

  void SetWeapon(WeaponConstructorPartsGroupMono& weapon);
  // Shown at once, a part brings those before it along.
  void CardUpgraded(int, int, int partIndex, bool immediately, bool, bool) override;
  void Completed(int, bool) override;

 private:
  bool HasWeapon() const;
};

}  // namespace Zendrik::Game
