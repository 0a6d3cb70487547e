#pragma once

#include <string>
#include <string_view>

// Names of scenes. A scene has two: the key says which template of a scene is loaded, and the id says which of the open
// scenes is meant. The same base can be open twice: as the player's own base, and as the base of somebody whom they
// raid.
namespace Zendrik::Game {

struct LoadSceneDescription {
  explicit LoadSceneDescription(std::string_view key) : Key(key), Id(key) {}
  LoadSceneDescription(std::string_view key, std::string_view id) : Key(key), Id(id) {}

  std::string Key;
  std::string Id;
};

struct SceneKeys {
  static constexpr std::string_view Main = "Main";
  static constexpr std::string_view Path = "PathScene";
  static constexpr std::string_view Pvp = "PvpScene";
  static constexpr std::string_view CharacterCustomization = "CharacterCustomizationScene";
  static constexpr std::string_view GlobalMap = "GlobalMapScene";
  static constexpr std::string_view CardChance = "ChanceDialog";
  static constexpr std::string_view TrophyRoadPopup = "CharacterTrophyRoadScene";
  static constexpr std::string_view Inventory = "CharacterInventoryScene";
};

// For bases that the player isn't building now: the raid on the base "farm" has the scene "farm_raid".
struct SceneNameHelper {
  static std::string GetRaidSceneName(std::string_view scene) { return std::string(scene) + "_raid"; }
  static std::string GetHeistSceneName(std::string_view scene) { return std::string(scene) + "_heist"; }
  static std::string GetCompletedBuilderSceneName(std::string_view scene) { return std::string(scene) + "_completed"; }
};

struct SceneDescriptions {
  using Description = LoadSceneDescription;

  static Description GetPathSceneDescription(std::string_view pathId) { return {SceneKeys::Path, pathId}; }
  static Description GetPvpSceneDescription() { return Description(SceneKeys::Pvp); }
  static Description GetCharacterCustomizationDescription() { return Description(SceneKeys::CharacterCustomization); }
  static Description GetGlobalMapDescription() { return Description(SceneKeys::GlobalMap); }
  static Description GetInventoryDescription() { return Description(SceneKeys::Inventory); }
  static Description GetBuilderSceneDescription(std::string_view scene) { return Description(scene); }
  static Description GetRaidSceneDescription(std::string_view scene) {
    return {scene, SceneNameHelper::GetRaidSceneName(scene)};
  }
  static Description GetHeistSceneDescription(std::string_view scene) {
    return {scene, SceneNameHelper::GetHeistSceneName(scene)};
  }
  static Description GetCompletedBuilderSceneDescription(std::string_view scene) {
    return {scene, SceneNameHelper::GetCompletedBuilderSceneName(scene)};
  }
};

}  // namespace Zendrik::Game
