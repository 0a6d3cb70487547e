/*
 * Registers three holders of shared state as services, by means of one constant at namespace
 * scope.
 */
#include "Engine/Scopes/ServiceClass.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"

namespace Zendrik::Game {

const Engine::Services<AppClientInfo, ClientData, GameLoadingStateProvider> services;

}  // namespace Zendrik::Game
