/*
 * Replaces the held record and then calls the base class's Save, which takes no argument, so the
 * new value must be in SaveData first.
 */
#include "Zendrik.Scripts/Features/Base/Scene/LastBuildBuilderData.h"

#include "Engine/Scopes/ServiceClass.h"
#include "Zendrik.Scripts/Common/Saves/SaveExtension.h"

namespace Zendrik::Game {

const Engine::Services<LastBuildBuilderData> services;

std::string_view LastBuildBuilderData::FileName() const {
  return SaveExtension::LastBuilderBuildName;
}

void LastBuildBuilderData::Save(LastBuilderClickData click) {
  SaveData = std::move(click);
  ClientSaveData::Save();
}

}  // namespace Zendrik::Game
