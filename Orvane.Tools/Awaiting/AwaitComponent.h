#pragma once

#include <memory>

#include "Orvane.Tools/Awaiting/AwaitModel.h"

namespace Tools {

// Holds the one wait of its owner and calls it off with itself.
//
//   co_await WaitForTrue(_waiter, peer.IsConnected());
class AwaitComponent {
 public:
  AwaitComponent() = default;
  AwaitComponent(const AwaitComponent&) = delete;
  AwaitComponent& operator=(const AwaitComponent&) = delete;
  ~AwaitComponent() { Dispose(); }

  // Fails while the wait before is still running.
  template <class Model>
  Model& Create(std::unique_ptr<Model> model) {
    Model& held = *model;
    Hold(std::move(model));
    return held;
  }
  bool IsAwaiting() const { return _waiter && !_waiter->IsCompleted(); }
  // Calls off what runs; the next wait may be created afterwards.
  void Dispose();

 private:
  void Hold(std::unique_ptr<IAsyncDispose> model);

  std::unique_ptr<IAsyncDispose> _waiter;
};

}  // namespace Tools
