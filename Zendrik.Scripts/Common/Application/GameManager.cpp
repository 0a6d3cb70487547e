#include "Zendrik.Scripts/Common/Application/GameManager.h"

#include "Engine/Classes/FieldTypes.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<GameManager> classes;

}  // namespace

void GameManager::DeclareFields(Framework::Fields<GameManager> fields) {
  fields("GameSettings", &GameManager::GameSettings);
}

}  // namespace Zendrik::Game
