/*
 * Registers the debug values, the cheats and the gizmos controller as services of the engine.
 */
#include "Zendrik.Scripts/Session/Development/Cheats.h"

#include "Engine/Scopes/ServiceClass.h"
#include "Zendrik.Scripts/Session/Development/GizmosController.h"

namespace Zendrik::Game {

const Engine::Services<DebugInfo, CheatsExecutionService, GizmosController> services;

}  // namespace Zendrik::Game
