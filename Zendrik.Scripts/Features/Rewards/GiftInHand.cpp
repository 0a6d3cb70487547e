/*
 * Registers the service that points to the gift in progress.
 */
#include "Zendrik.Scripts/Features/Rewards/GiftInHand.h"

#include "Engine/Scopes/ServiceClass.h"

namespace Zendrik::Game {
namespace {
const Engine::Services<GiftInHand> services;
}  // namespace
}  // namespace Zendrik::Game
