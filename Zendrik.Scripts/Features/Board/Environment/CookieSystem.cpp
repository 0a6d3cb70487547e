/*
 * Copies the cookie texture, its tiling, scroll speed and rotation into the global shader
 * properties on Init, and clears the texture and the rotation again when the component is
 * disabled.
 */
#include "Zendrik.Scripts/Features/Board/Environment/CookieContainer.h"
#include "Zendrik.Scripts/Session/Scenes/SceneRoot.h"
#include "Zendrik.Scripts/World/Rendering/ShaderConstants.h"

namespace Zendrik::Game {

class CookieSystemMono : public Engine::Component, public ILightCookies {
 public:
  Ref<Game::CookieContainer> CookieContainer;

  // Gives all shaders this pattern of light and shadow.
  void Init() override {
    Engine::MaterialProperties& shaders = Engine::MaterialProperties::Global();
    // One vector carries two settings: the tiling in its first two components and the speed in its
    // last two.
    shaders.SetVector(ShaderConstants::UVScrollClouds, CookieContainer->UV());
    shaders.SetTexture(ShaderConstants::TextureCookie, CookieContainer->TextureCookie.Get());
    shaders.SetFloat(ShaderConstants::TextureCookieRotation, CookieContainer->UvRotation);
  }
  void OnDisabled() override {
    // Global properties belong to no single object, so these values would outlast the component if
    // they weren't reset here.
    Engine::MaterialProperties::Global().SetTexture(ShaderConstants::TextureCookie, nullptr);
    Engine::MaterialProperties::Global().SetFloat(ShaderConstants::TextureCookieRotation, 0);
  }

  static constexpr Members<&CookieSystemMono::CookieContainer> DeclareFields;
};

const Engine::Register<CookieSystemMono> classes;

}  // namespace Zendrik::Game
