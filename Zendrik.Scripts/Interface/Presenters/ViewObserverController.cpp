/*
 * Keeps one signal for all presenters, created on first use, which each ScopeTick raises to make
 * them poll.
 */
#include "Zendrik.Scripts/Interface/Presenters/ViewObserverController.h"

namespace Zendrik::Game {
namespace {

const Services<ViewObserverController> services;

}  // namespace

Engine::Signal<>& ViewObserverController::Polled() {
  static Engine::Signal<> polled;
  return polled;
}

}  // namespace Zendrik::Game
