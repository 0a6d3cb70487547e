/*
 * Keeps the first GameManager as the shared instance and declares the field that is read from
 * data.
 */
#include "Zendrik.Scripts/Common/Application/GameManager.h"

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Log/Logger.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<GameManager> classes;

}  // namespace

void GameManager::OnCreated() {
  if (_instance) {
    Engine::Logger::LogError("GameManager already exists");
    // Returns before the assignment below, so a second manager never replaces the first.
    return Destroy(*this);
  }
  _instance = this;
}

void GameManager::DeclareFields(Framework::Fields<GameManager> fields) {
  fields("GameSettings", &GameManager::GameSettings);
}

}  // namespace Zendrik::Game
