#pragma once

#include "Orvane.Tools/Awaiting/AwaitComponent.h"

// These functions wait for a frame or for some time by an AwaitComponent. Such a component holds one wait at a time,
// and cancels it when the component is destroyed:
//
//   co_await WaitForSeconds(_waiter, 0.5f);
namespace Engine {

class AwaiterScheduler {
 public:
  // Returns a wait that ends when the current frame has been shown.
  static std::unique_ptr<Tools::IDisposeModel<>> AddWaiterFrame();
  // Returns a wait that ends after this many seconds of game time, in a later frame.
  static std::unique_ptr<Tools::IDisposeModel<>> AddWaiterSecond(float seconds);
  // Stops all current waits. Whoever waits for one never continues.
  static void StopAll();
};

// Let the component wait, and return what to co_await. The component must not be waiting already.
Tools::IDisposeModel<>& WaitForFrame(Tools::AwaitComponent& component);
Tools::IDisposeModel<>& WaitForSeconds(Tools::AwaitComponent& component, float seconds);

}  // namespace Engine
