#include "Zendrik.Scripts/World/Environment/Reflections.h"

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Object.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Graphics.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Rendering/Quality.h"
#include "Zendrik.Scripts/Common/Settings/DeviceQuality.h"

namespace Zendrik::Game {

const Engine::Register<RealtimeReflectionsRendererMono> classes;

void RealtimeReflectionsRendererMono::DeclareFields(Framework::Fields<RealtimeReflectionsRendererMono> fields) {
  using Self = RealtimeReflectionsRendererMono;
  Framework::Members<&Self::ReflectLayers, &Self::ClipPlaneOffset>()(fields);
}

void RealtimeReflectionsRendererMono::Init(const DeviceQualitySettingModel& quality) {
  using Self = RealtimeReflectionsRendererMono;
  _viewCamera = Engine::Camera::Main();
  _rendering = Engine::Graphics::Current().BeforeCamera.Listen(Framework::On<&Self::OnBeginCameraRendering>(this));
  _profileChanged = quality.Profile().Changed.Listen(Framework::On<&Self::OnQualityLevelChanged>(this));
}

namespace {

// For a mirror at the height 1, a point at the height 3 gets to the height -1.
Engine::Matrix MirrorAt(float height) {
  const Engine::Vector3 up{0, 1, 0};
  // The matrix consists of the mirrored axes X, Y and Z, and of the mirrored point 0, 0, 0.
  return {{1, 0, 0}, -up, {0, 0, 1}, up * (2 * height)};
}

// `toCamera` is the matrix from the scene to the camera.
Engine::Vector4 SurfaceOfMirror(float height, const Engine::Matrix& toCamera) {
  const Engine::Vector3 up{0, 1, 0};
  const Engine::Vector3 direction = Normalized(toCamera.Direction(up));
  const float distance = -Dot(toCamera.Point(up * height), direction);
  return {direction.X, direction.Y, direction.Z, distance};
}

}  // namespace

// Draws the mirrored scene, right before the player's camera draws the real one.
void RealtimeReflectionsRendererMono::OnBeginCameraRendering(Engine::Camera& view) {
  const bool isPlayersCamera = _viewCamera == &view;
  if (!isPlayersCamera || !IsActiveInScene()) return;
  const bool isWanted = Engine::Quality::Level >= static_cast<int>(QualityTier::High) &&
                        Engine::Quality::Keywords.contains(Engine::Quality::ReflectionKeyword);
  if (!isWanted) {
    _texture.reset();
    return;
  }
  Prepare(view);

  // The mirror shows what a second camera sees. This camera is at the same place as the player's, but sees the scene
  // upside down.
  const Engine::Matrix toCamera = view.WorldToCamera() * MirrorAt(ClipPlaneOffset);
  Engine::Camera& camera = *_reflectionCamera;
  camera.Background = Engine::RenderSettings::Current().AmbientSky;
  camera.CullingMask = {ReflectLayers.Bits & view.CullingMask.Bits};
  camera.CustomWorldToCamera = toCamera;

  // The camera leaves out what lies below the mirror, because this can't be seen in it.
  camera.CustomProjection = view.Projection().WithNearPlane(SurfaceOfMirror(ClipPlaneOffset, toCamera));
  Engine::Graphics::Current().Render(camera);
}

// Makes the camera and the texture for the mirrored scene.
void RealtimeReflectionsRendererMono::Prepare(const Engine::Camera& view) {
  if (!_reflectionCamera) {
    _reflectionCamera = Owner().AddChild("_Reflection Camera").Add<Engine::Camera>();
    _reflectionCamera->SetEnabled(false);  // it draws only when it is asked to
  }

  const auto [width, height] = view.PixelSize();
  const Engine::IntVector2 size{std::max(static_cast<int>(width) / 2, 1), std::max(static_cast<int>(height) / 2, 1)};
  const bool hasTexture = _texture && _texture->Size == size;
  if (hasTexture) return;
  _texture = std::make_unique<Engine::RenderTexture>(size);
  _reflectionCamera->Target = *_texture;
  Engine::MaterialProperties::Global().SetTexture("_ReflectionTex", _texture.get());
}

}  // namespace Zendrik::Game
