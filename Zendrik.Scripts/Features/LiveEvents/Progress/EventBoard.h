#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Game {

class AudioManager;
class MiniEventLootViewModel;
struct PathSceneProvider;
class QuestsService;
class ScenariosService;
class UICommander;

// What the icons of events need of the board. A service of the session.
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

  // Also while there is no board.
  bool IsStepPlaying() const;
};

}  // namespace Zendrik::Game
