#include "Zendrik.Scripts/ScreenTests/Stage.h"

#include <algorithm>

#include "Engine/Interface/Layout.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Shapes.h"
#include "LocalGame/GameConfiguration.h"
#include "LocalGame/NewPlayer.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Interface/Dialogs/UniversalConfirmPopup.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {
namespace {

// Every service is there and is built when it is asked for, but nothing starts or ticks.
void AddEveryService(Engine::ScopeBuilder& builder) {
  static constexpr Engine::ServiceRow groups[] = {
      {"ScreenContext"}, {"BlurServices"}, {"UniversalConfirmPopup"}, {"MultiplePresenters"}};
  builder.Add(groups);
  const std::type_info* const hooks[] = {&typeid(Engine::IStartable), &typeid(Engine::IAsyncStartable),
                                         &typeid(Engine::ITickable), &typeid(Engine::ILateTickable),
                                         &typeid(Engine::IPostLateTickable)};
  for (const Engine::ServiceClass* service : Engine::ServiceClass::Registered()) {
    if (service->Type == typeid(UniversalConfirmPopupFactory)) continue;
    const bool runs = std::ranges::any_of(hooks, [&](const auto* hook) { return service->IsDerivedFrom(*hook); });
    builder.Add(*service, runs ? Engine::As::Itself : Engine::As::Bases);
  }
}

// Something to be seen behind the screens, and to be blurred.
void AddScenery(Engine::Scene& scene) {
  Engine::Object& camera = scene.Add("Camera");
  camera.Add<Engine::Camera>();
  camera.SetLocalPosition({0, 9, -9});
  camera.SetLocalRotation(Engine::Rotation::Looking({0, -1, 1}));
  Engine::Object& scenery = scene.Add("Scenery");
  auto& lawn = scenery.Add<Engine::Shapes::Plane>();
  lawn.Size = {200, 1, 200};
  lawn.Color = {0.56f, 0.78f, 0.45f, 1};
  for (int i = -3; i < 12; ++i) {
    auto& tile = scenery.Add<Engine::Shapes::Box>();
    tile.Size = {1.6f, 0.4f, 1.6f};
    tile.At = {static_cast<float>(i * i % 3 - 1) * 1.8f, 0.2f, static_cast<float>(i) * 1.8f};
    tile.Color = i % 2 ? Color{1, 0.78f, 0.24f, 1} : Color{0.95f, 0.95f, 0.9f, 1};
  }
}

}  // namespace

struct Stage::Account {
  Account() {
    LocalGame::SetUpNewPlayer(User, 1, 1'800'000'000'000);
    User.ActivateAll();
  }
  ~Account() { User.DeactivateAll(); }

  std::unique_ptr<Shared::Metadata> Configuration = LocalGame::LoadConfiguration();
  Shared::UserClientData User{*Configuration};
};

Stage::Stage() : _application({_data, "Content"}), _account(std::make_unique<Account>()) {
  _player.emplace().ExpectsErrors = true;
  _player->Patience = 10;
  AddScenery(_application.World().FirstScene());
  _session.emplace("Session", [&](Engine::ScopeBuilder& builder) {
    builder.AddInstance(*_account->Configuration);
    builder.AddInstance(_account->User);
    AddEveryService(builder);
  });

  _parent = ScreenContext::Current().Layers()[UILayerStackType::ForeLayer].AddChild("Parent");
  Engine::Rectangle::Of(*_parent).SetPlace("inset 80");
  _parent->Add<Engine::VerticalLayout>();
}

Stage::~Stage() = default;

}  // namespace Zendrik::Game
