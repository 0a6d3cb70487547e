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

// Draws the mirrored scene, right before the player's camera draws the scene itself.
void RealtimeReflectionsRendererMono::OnBeginCameraRendering(Engine::Camera& view) {
  using Engine::Vector3;
  // This function is called for every camera, but only the player's camera (_viewCamera) needs the mirrored scene.
  if (_viewCamera != &view || !IsActiveInScene()) return;
  const bool isWanted = Engine::Quality::Level >= static_cast<int>(QualityTier::High) &&
                        Engine::Quality::Keywords.contains(Engine::Quality::ReflectionKeyword);
  if (!isWanted) {
    _texture.reset();
    return;
  }
  Prepare(view);

  // The mirrored scene is the scene turned upside down at the height of the mirror. So Y becomes 2 * ClipPlaneOffset -
  // Y. The parameters of the matrix say where it turns the axes X, Y and Z, and to where it moves the point 0, 0, 0.
  const Vector3 up{0, 1, 0};
  const Engine::Matrix mirror({1, 0, 0}, -up, {0, 0, 1}, up * (2 * ClipPlaneOffset));
  const Engine::Matrix toCamera = view.WorldToCamera() * mirror;

  // What lies below the mirror must not be seen in it. So the camera only draws what is beyond the plane of the mirror,
  // which is given by its normal and its distance from the camera.
  const Vector3 normal = Normalized(toCamera.Direction(up));
  const float distance = -Dot(toCamera.Point(up * ClipPlaneOffset), normal);

  Engine::Camera& camera = *_reflectionCamera;
  camera.Background = Engine::RenderSettings::Current().AmbientSky;
  camera.CullingMask = {ReflectLayers.Bits & view.CullingMask.Bits};
  camera.CustomWorldToCamera = toCamera;
  camera.CustomProjection = view.Projection().WithNearPlane({normal.X, normal.Y, normal.Z, distance});
  Engine::Graphics::Current().Render(camera);
}

// Creates the camera for the mirrored scene, and a texture of half the screen's size. Later calls only create a new
// texture, if there is none any more or the screen's size has changed.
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
