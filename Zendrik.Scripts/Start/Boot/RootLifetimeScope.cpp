#include "Engine/Application/Application.h"
#include "Engine/Classes/FieldTypes.h"
#include "Engine/Log/Logger.h"
#include "Engine/Scopes/LifetimeScope.h"
#include "Orvane.Local.Network/Options/ConnectionParams.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Application/BuildSettings.h"
#include "Zendrik.Scripts/Session/Scopes/Installer.h"

namespace Zendrik::Game {

// The component of the first scene that starts the game. Its services exist as long as the application runs. They are
// listed in RootInstaller.cpp, except for the assets and objects below, which the scene provides.
class RootLifetimeScope final : public Engine::LifetimeScope {
 public:
  std::vector<Engine::Ref<Engine::DataAsset>> Assets;
  std::vector<Engine::Ref<Engine::Object>> Objects;  // each of their components is a service

  static constexpr Framework::Members<&RootLifetimeScope::Assets, &RootLifetimeScope::Objects> DeclareFields{};

 private:
  void Configure(Engine::ScopeBuilder& builder) override {
    // The first scene provides some of the services.
    for (const Engine::Ref<Engine::DataAsset>& asset : Assets) builder.AddEntity(*asset);
    for (const Engine::Ref<Engine::Object>& object : Objects) {
      for (const auto& component : object->Components()) builder.AddEntity(*component);
    }

    builder.AddInstance(Engine::Application::Current().Web());
    builder.AddOwned(std::make_unique<Network::ConnectionParams>());
    builder.OnBuilt([](Engine::Scope& root) { root.Resolve<AppClientInfo>().Fill(root.Resolve<BuildSettings>()); });

    // Engine::Logger also informs the crash reporter, which the engine's own log doesn't.
    builder.OnException([](const std::exception_ptr& error) { Engine::Logger::LogException(error); });

    // All other services are listed in RootInstaller.cpp.
    Install<RootLifetimeScope>(builder);
  }
};

const Engine::Register<RootLifetimeScope> classes;

}  // namespace Zendrik::Game
