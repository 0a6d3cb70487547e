#pragma once

#include "Orvane.Tools/Awaiting/AwaitComponent.h"

// Lets a coroutine wait for the end of the frame or for some seconds:
//
//   co_await WaitForSeconds(_waiter, 0.5f);
//
// The AwaitComponent `_waiter` is a member of the class whose function waits. If it is destroyed during the wait, the
// coroutine ends there.
namespace Engine {

class AwaiterScheduler {
 public:
  // Returns a wait that ends when the current frame has been shown.
  static std::unique_ptr<Tools::IDisposeModel<>> AddWaiterFrame();
  // Returns a wait that ends after this many seconds of game time, but never in the current frame.
  static std::unique_ptr<Tools::IDisposeModel<>> AddWaiterSecond(float seconds);
  static void StopAll();  // whoever waits never continues
};

// Throw an error if `component` is still used for another wait.
Tools::IDisposeModel<>& WaitForFrame(Tools::AwaitComponent& component);
Tools::IDisposeModel<>& WaitForSeconds(Tools::AwaitComponent& component, float seconds);

}  // namespace Engine
