#pragma once

#include "Zendrik.Scripts/Features/Base/Scene/Buildings/BuildingParts.h"

namespace Engine {
class BoxCollider;
}

// Roofs, and other things that appear and disappear together with a roof.
namespace Zendrik::Game {

class CameraSystemControllerMono;
class ICameraPositionContext;

// One piece of a roof.
class BuildingRoofPartMono : public Engine::Component {
 public:
  Ref<Engine::Object> RoofObject;  // if this is null, the piece's own object
  bool ActiveOnStart = false;      // if true, the piece is shown until the roof appears

  virtual void Init() {}
  // Called when the roof appears (`state` is true) or disappears. The piece does the same, unless ActiveOnStart is
  // true: such a piece is only shown while there is no roof.
  void UpdateView(bool state, bool immediately) { Show(state != ActiveOnStart, immediately); }

  static constexpr Members<&BuildingRoofPartMono::RoofObject, &BuildingRoofPartMono::ActiveOnStart> DeclareFields;

 protected:
  virtual void Show(bool isOn, bool immediately);
};

class BuildingRoofMono : public Engine::Component {
 public:
  std::vector<Ref<BuildingRoofPartMono>> AppearObjects;

  // Prepares and hides the roof.
  void Init() const;
  // Shows or hides the roof.
  void UpdateView(bool state, bool immediately) const;

  static constexpr Members<&BuildingRoofMono::AppearObjects> DeclareFields;
};

// A piece of a roof that appears with animations. It replaces other objects (ReplaceParts), which are hidden then.
class BuildingRoofPartAnimateMono : public BuildingRoofPartMono {
 public:
  std::vector<Ref<Engine::Object>> ReplaceParts;
  std::vector<Ref<Engine::Animation>> RoofAnimation;
  bool HideOnInit = false;  // if true, RoofObject is hidden while there is no roof; otherwise, it is always seen

  void HideReplaceParts() { SwitchReplaceParts(false); }
  void ShowReplaceParts() { SwitchReplaceParts(true); }

  void OnDisabled() override;
  using Self = BuildingRoofPartAnimateMono;
  static constexpr MembersAfter<BuildingRoofPartMono, &Self::ReplaceParts, &Self::RoofAnimation, &Self::HideOnInit>
      DeclareFields{};
  static void DeclareMethods(Engine::Methods<BuildingRoofPartAnimateMono> methods);

 private:
  void Show(bool isOn, bool immediately) override;
  void Play(Engine::Animation& animation);
  void SwitchReplaceParts(bool isActive) const;
  void Finish();

  bool _isOn = false;
};

// A piece of a roof that plays an animation whenever it is shown or hidden.
class BuildingRoofPartTweenMono : public BuildingRoofPartMono {
 public:
  Ref<DataBinding::BaseTweenAnimation> Animation;

  static constexpr MembersAfter<BuildingRoofPartMono, &BuildingRoofPartTweenMono::Animation> DeclareFields{};

 private:
  void Show(bool isOn, bool immediately) override;
};

// A piece of a roof that can't be seen while the camera looks at something below it.
class BuildingRoofToShadowPartMono : public BuildingRoofPartMono {
 public:
  Ref<CameraSystemControllerMono> CameraSystemController;  // if this is null, that of the piece's own scene
  // While the camera looks at a point in RoofHideArea, the player can see what is below the roof: the roof has the
  // transparent ShadowMaterial, and the lights below it are on.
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
  void HideIfInTheWay(ICameraPositionContext&);

  std::vector<Ref<Engine::Material>> _materials;  // what RoofRenderers have while the camera looks elsewhere
  Framework::Subscription _cameraMoved;
};

// A beam. Its material gets its length, which the present shaders don't use.
struct BuildingRoofBeamMono : BuildingRoofPartMono {
  float LenghtMult = 1, Offset = 0;
  Ref<Engine::Renderer> BeamRenderer;

  void OnStarted() override;
  using Self = BuildingRoofBeamMono;
  static constexpr MembersAfter<BuildingRoofPartMono, &Self::LenghtMult, &Self::Offset, &Self::BeamRenderer>
      DeclareFields{};
};

// Shows some parts of the base only while there is a roof (AppearGroups), and other objects only while there is none
// (DisappearObjects).
class BuilderRoofBasePartsHiderMono : public BuildingRoofPartMono {
 public:
  std::vector<Ref<BuildingPartsMono>> AppearGroups;
  std::vector<Ref<Engine::Object>> DisappearObjects;

  using Self = BuilderRoofBasePartsHiderMono;
  static constexpr MembersAfter<BuildingRoofPartMono, &Self::AppearGroups, &Self::DisappearObjects> DeclareFields{};

 private:
  void Show(bool isOn, bool immediately) override;
};

// Particles that are only there together with the roof, such as a chimney's smoke.
class BuildingRoofPartParticlesTriggerMono : public BuildingRoofPartMono {
 public:
  std::vector<Ref<Engine::ParticleSystem>> ParticleSystems;

  using Self = BuildingRoofPartParticlesTriggerMono;
  static constexpr MembersAfter<BuildingRoofPartMono, &Self::ParticleSystems> DeclareFields{};

 private:
  void Show(bool isOn, bool immediately) override;
};

}  // namespace Zendrik::Game
