#pragma once

#include "Zendrik.Scripts/Features/Base/Scene/BuilderSceneRoot.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

namespace Zendrik::Shared {
struct RaidData;
}

namespace Zendrik::Game {

class AudioManager;
class RaidCharacterProviderMono;

// Directs a raid in the scene of the target's base, from the moment when the raider kicks in the door. Destroy the
// stage before the scene is unloaded.
class RaidStage : Bindings {
 public:
  RaidStage(BuilderSceneRoot& base, const Shared::RaidData& raid, CameraObject& camera, AudioManager& audio);

  const std::vector<Ref<RaidChestInformation>>& Chests() const { return _base.RaidChests->ChestsInformations; }
  RaidCharacterProviderMono& Raider() const;

  // Sends the raider and the camera there. Call chest.SetSuccess first: it decides whether the chest explodes.
  void ChestSelected(RaidChestInformation& chest);

 private:
  void ShowBuildings(const Shared::RaidData& raid) const;
  void ShowDamagedChests(const Shared::RaidData& raid, CameraObject& camera) const;
  void LetRaiderBreakIn(BuildingPartsGroupsMono& building, CameraObject& camera, AudioManager& audio);
  void MoveCameraInside(const BuildingRoomControllerMono& room) const;
  void BeginCameraMoves() const;
  void MoveCamera(Engine::Object& target, std::string_view curveName) const;
  void Shake() const;

  BuilderSceneRoot& _base;
};

}  // namespace Zendrik::Game
