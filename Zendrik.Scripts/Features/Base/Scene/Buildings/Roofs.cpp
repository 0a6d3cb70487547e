#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Roofs.h"

#include "Engine/Objects/World.h"
#include "Engine/Physics/Colliders.h"
#include "Zendrik.Scripts/World/Cameras/BuilderCamera.h"

namespace Zendrik::Game {

const Engine::Register<BuildingRoofMono, BuildingRoofPartMono, BuildingRoofPartAnimateMono, BuildingRoofPartTweenMono,
                       BuildingRoofToShadowPartMono, BuildingRoofBeamMono, BuilderRoofBasePartsHiderMono,
                       BuildingRoofPartParticlesTriggerMono>
    classes;

void BuildingRoofPartMono::Show(bool isOn, bool) {
  Engine::Object& object = RoofObject ? *RoofObject : Owner();
  object.SetActive(isOn);
}

void BuildingRoofMono::Init() const {
  for (const auto& part : AppearObjects) part->Init();
  UpdateView(/*state=*/false, /*immediately=*/false);
}

void BuildingRoofMono::UpdateView(bool state, bool immediately) const {
  for (const auto& part : AppearObjects) part->UpdateView(state, immediately);
}

void BuildingRoofPartAnimateMono::DeclareMethods(Engine::Methods<BuildingRoofPartAnimateMono> methods) {
  methods("HideReplaceParts", &BuildingRoofPartAnimateMono::HideReplaceParts);
  methods("ShowReplaceParts", &BuildingRoofPartAnimateMono::ShowReplaceParts);
}

// Called when the roof of a building appears (`isOn`) or disappears.
void BuildingRoofPartAnimateMono::Show(bool isOn, bool immediately) {
  _isOn = isOn;  // OnDisabled reads this

  // The tiles are hidden while there is no roof. Confetti, for example, needn't be hidden, because it is only seen
  // during its animation.
  const bool isHiddenWithRoof = HideOnInit;
  if (isHiddenWithRoof) BuildingRoofPartMono::Show(isOn, immediately);
  if (!isOn) return;

  const bool playsAnimations = !immediately && IsActiveInScene();  // a hidden object can't play them
  if (playsAnimations) {
    for (const auto& animation : RoofAnimation) Play(*animation);
  } else {
    Finish();
  }
}

void BuildingRoofPartAnimateMono::Play(Engine::Animation& animation) {
  const auto& events = animation.Find()->Events;
  // The piece replaces other objects, which have to disappear. Some clips hide them at the right moment.
  const bool clipHidesParts = std::ranges::count(events, "HideReplaceParts", &Engine::ClipEvent::Method) > 0;
  if (!clipHidesParts) HideReplaceParts();
  animation.Play();
  animation.Sample();  // shows the first frame now, or the piece would be seen in its old place for a moment
}

// The animations would stop halfway, so they end at once.
void BuildingRoofPartAnimateMono::OnDisabled() {
  if (_isOn && !IsDestroyed()) Finish();
}

// Shows the roof as it is at the end of its animations.
void BuildingRoofPartAnimateMono::Finish() {
  HideReplaceParts();
  for (const auto& animation : RoofAnimation) animation->Show({}, 1);
}

void BuildingRoofPartAnimateMono::SwitchReplaceParts(bool isActive) const {
  for (const auto& part : ReplaceParts) part->SetActive(isActive);
}

void BuildingRoofPartTweenMono::Show(bool isOn, bool) {
  BuildingRoofPartMono::Show(isOn, false);
  Animation->Play();
}

void BuildingRoofToShadowPartMono::DeclareFields(Framework::Fields<BuildingRoofToShadowPartMono> fields) {
  using Self = BuildingRoofToShadowPartMono;
  MembersAfter<BuildingRoofPartMono, &Self::CameraSystemController, &Self::RoofHideArea, &Self::ShadowMaterial,
               &Self::RoofRenderers, &Self::RoofLights>()(fields);
}

void BuildingRoofToShadowPartMono::Init() {
  if (!_materials.empty()) return;
  for (const auto& renderer : RoofRenderers) _materials.push_back(renderer->SharedMaterial);
}

// From now on, whenever the camera looks at something below this piece of a roof, the piece can't be seen.
void BuildingRoofToShadowPartMono::OnEnabled() {
  if (!CameraSystemController) {
    CameraSystemController = Owner().Scene()->FindInChildren<CameraSystemControllerMono>(Engine::Search::All);
  }
  if (!CameraSystemController) return;
  _cameraMoved = CameraSystemController->CameraPointUpdated.Listen(
      Framework::On<&BuildingRoofToShadowPartMono::HideIfInTheWay>(this));
  HideIfInTheWay(*CameraSystemController);
}

void BuildingRoofToShadowPartMono::Show(bool isOn, bool) {
  BuildingRoofPartMono::Show(isOn, false);
  if (CameraSystemController) HideIfInTheWay(*CameraSystemController);
}

// While the camera looks at something below the roof, the roof can't be seen, and the lights there are on.
void BuildingRoofToShadowPartMono::HideIfInTheWay(ICameraPositionContext&) {
  const bool isInside = RoofHideArea->Contains(CameraSystemController->FocusPosition());
  for (std::size_t i = 0; i < _materials.size(); ++i) {
    RoofRenderers[i]->SharedMaterial = isInside ? ShadowMaterial : _materials[i];
  }
  for (const auto& light : RoofLights) light->SetActive(isInside);
}

void BuildingRoofBeamMono::OnStarted() {
  BeamRenderer->OwnMaterial().SetFloat("_LenghtMult", LenghtMult);
  BeamRenderer->OwnMaterial().SetFloat("_Offset", Offset);
}

void BuilderRoofBasePartsHiderMono::Show(bool isOn, bool) {
  for (const auto& group : AppearGroups) group->Owner().SetActive(isOn);
  for (const auto& object : DisappearObjects) object->SetActive(!isOn);
}

// These particles belong to a roof, such as the smoke of a chimney. With PlaysAutomatically, they also start by
// themselves whenever the player comes back to this place.
void BuildingRoofPartParticlesTriggerMono::Show(bool isOn, bool) {
  for (const auto& particles : ParticleSystems) {
    particles->PlaysAutomatically = isOn;
    if (isOn) {
      particles->Play();
    } else {
      particles->Stop();
    }
  }
}

}  // namespace Zendrik::Game
