#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Game {

class AudioManager;
class MiniEventLootViewModel;
struct PathSceneProvider;
class QuestsService;
class ScenariosService;
class UICommander;

// The services that the icons of live events need.
struct EventBoard {
  EventBoard(Shared::IUser& user, PathSceneProvider& scene, ScenariosService& scenarios, UICommander& commander,
             QuestsService& quests, MiniEventLootViewModel& loot, AudioManager& audio)
      : User(user),
        Scene(scene),
        Scenarios(scenarios),
        Commander(commander),
        Quests(quests),
        Loot(loot),
        Audio(audio) {}

  Shared::IUser& User;
  PathSceneProvider& Scene;
  ScenariosService& Scenarios;
  UICommander& Commander;
  QuestsService& Quests;
  MiniEventLootViewModel& Loot;
  AudioManager& Audio;

  // Returns true while the board is busy, for example because the player's character is walking, or isn't loaded.
  bool IsStepPlaying() const;
};

}  // namespace Zendrik::Game
