#pragma once

#include "Zendrik.Scripts/Features/Base/Scene/BuilderSceneRoot.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

namespace Zendrik::Shared {
struct RaidData;
}

namespace Zendrik::Game {

class AudioManager;
class RaidCharacterProviderMono;

// Makes a base that is shown the stage of a raid: the target's buildings, the chests as others have left them, the
// raider at the door and the camera behind. It ends before the scene does.
class RaidStage : Bindings {
 public:
  RaidStage(BuilderSceneRoot& base, const Shared::RaidData& raid, CameraObject& camera, AudioManager& audio);

  const std::vector<Ref<RaidChestInformation>>& Chests() const { return _base.RaidChests->ChestsInformations; }
  RaidCharacterProviderMono& Raider() const;

  // Camera and raider set out for it. Its outcome is set by then.
  void ChestSelected(RaidChestInformation& chest);

 private:
  void ShowBuildings(const Shared::RaidData& raid, CameraObject& camera) const;
  void SetUpCamera(const BuildingRoomControllerMono& room) const;
  void MoveCamera(Engine::Object& target, std::string_view curveName) const;
  void Shake() const;

  BuilderSceneRoot& _base;
};

}  // namespace Zendrik::Game
