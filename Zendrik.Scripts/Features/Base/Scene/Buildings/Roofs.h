#pragma once

#include "Zendrik.Scripts/Features/Base/Scene/Buildings/BuildingParts.h"

namespace Engine {
class BoxCollider;
}

// Roofs, and whatever else comes and goes with one flag.
namespace Zendrik::Game {

class CameraSystemControllerMono;
class ICameraPositionContext;

class BuildingRoofPartMono : public Engine::Component {
 public:
  Ref<Engine::Object> RoofObject;  // its own without one
  bool ActiveOnStart = false;      // it is there until the roof comes

  virtual void Init() {}
  void UpdateView(bool state, bool immediately) { Show(state != ActiveOnStart, immediately); }

  static constexpr Members<&BuildingRoofPartMono::RoofObject, &BuildingRoofPartMono::ActiveOnStart> DeclareFields;

 protected:
  virtual void Show(bool isOn, bool immediately);
};

class BuildingRoofMono : public Engine::Component {
 public:
  std::vector<Ref<BuildingRoofPartMono>> AppearObjects;

  // Hides it.
  void Init() const;
  void UpdateView(bool state, bool immediately) const;

  static constexpr Members<&BuildingRoofMono::AppearObjects> DeclareFields;
};

// Comes with clips, which may choose the moment at which what it replaces goes.
class BuildingRoofPartAnimateMono : public BuildingRoofPartMono {
 public:
  std::vector<Ref<Engine::Object>> ReplaceParts;
  std::vector<Ref<Engine::Animation>> RoofAnimation;
  bool HideOnInit = false;

  void HideReplaceParts() { SwitchReplaceParts(false); }
  void ShowReplaceParts() { SwitchReplaceParts(true); }

  void OnDisabled() override;
  using Self = BuildingRoofPartAnimateMono;
  static constexpr MembersAfter<BuildingRoofPartMono, &Self::ReplaceParts, &Self::RoofAnimation, &Self::HideOnInit>
      DeclareFields{};
  static void DeclareMethods(Engine::Methods<BuildingRoofPartAnimateMono> methods);

 private:
  void Show(bool isOn, bool immediately) override;
  void SwitchReplaceParts(bool isActive) const;
  void Finish();

  bool _isOn = false;
};

class BuildingRoofPartTweenMono : public BuildingRoofPartMono {
 public:
  Ref<DataBinding::BaseTweenAnimation> Animation;

  static constexpr MembersAfter<BuildingRoofPartMono, &BuildingRoofPartTweenMono::Animation> DeclareFields{};

 private:
  void Show(bool isOn, bool immediately) override;
};

// Gives way while the camera's focus is under it.
class BuildingRoofToShadowPartMono : public BuildingRoofPartMono {
 public:
  Ref<CameraSystemControllerMono> CameraSystemController;  // that of its scene without one
  Ref<Engine::BoxCollider> RoofHideArea;
  Ref<Engine::Material> ShadowMaterial;
  std::vector<Ref<Engine::Renderer>> RoofRenderers;
  std::vector<Ref<Engine::Object>> RoofLights;

  void Init() override;

  void OnEnabled() override;
  void OnDisabled() override { _cameraMoved = {}; }
  static void DeclareFields(Framework::Fields<BuildingRoofToShadowPartMono> fields);

 private:
  void Show(bool isOn, bool immediately) override;
  void CheckInside(ICameraPositionContext&);

  std::vector<Ref<Engine::Material>> _materials;
  Framework::Subscription _cameraMoved;
};

struct BuildingRoofBeamMono : BuildingRoofPartMono {
  float LenghtMult = 1, Offset = 0;
  Ref<Engine::Renderer> BeamRenderer;

  void OnStarted() override;
  using Self = BuildingRoofBeamMono;
  static constexpr MembersAfter<BuildingRoofPartMono, &Self::LenghtMult, &Self::Offset, &Self::BeamRenderer>
      DeclareFields{};
};

class BuilderRoofBasePartsHiderMono : public BuildingRoofPartMono {
 public:
  std::vector<Ref<BuildingPartsMono>> AppearGroups;
  std::vector<Ref<Engine::Object>> DisappearObjects;

  using Self = BuilderRoofBasePartsHiderMono;
  static constexpr MembersAfter<BuildingRoofPartMono, &Self::AppearGroups, &Self::DisappearObjects> DeclareFields{};

 private:
  void Show(bool isOn, bool immediately) override;
};

// Lets particles flow, such as a chimney's smoke.
class BuildingRoofPartParticlesTriggerMono : public BuildingRoofPartMono {
 public:
  std::vector<Ref<Engine::ParticleSystem>> ParticleSystems;

  using Self = BuildingRoofPartParticlesTriggerMono;
  static constexpr MembersAfter<BuildingRoofPartMono, &Self::ParticleSystems> DeclareFields{};

 private:
  void Show(bool isOn, bool immediately) override;
};

}  // namespace Zendrik::Game
