#pragma once

#include "Orvane.Tools/Awaiting/AwaitComponent.h"

// Waits for the frame loop as await models, for those who hold one wait at a time and call it off with themselves:
//
//   co_await WaitForSeconds(_waiter, 0.5f);
namespace Engine {

class AwaiterScheduler {
 public:
  // Completes when the present frame has been shown.
  static std::unique_ptr<Tools::IDisposeModel<>> AddWaiterFrame();
  // Completes in a later frame, after so much game time.
  static std::unique_ptr<Tools::IDisposeModel<>> AddWaiterSecond(float seconds);
  // What waits now never completes.
  static void StopAll();
};

Tools::IDisposeModel<>& WaitForFrame(Tools::AwaitComponent& component);
Tools::IDisposeModel<>& WaitForSeconds(Tools::AwaitComponent& component, float seconds);

}  // namespace Engine
