#pragma once

#include <memory>

#include "Orvane.Tools/Awaiting/AwaitModel.h"

namespace Tools {

// Keeps what its owner waits for at the moment, and ends the wait together with the owner:
//
//   co_await WaitForTrue(_waiter, peer.IsConnected());   // _waiter is an AwaitComponent
//
// It keeps one wait at a time.
class AwaitComponent {
 public:
  AwaitComponent() = default;
  AwaitComponent(const AwaitComponent&) = delete;
  AwaitComponent& operator=(const AwaitComponent&) = delete;
  ~AwaitComponent() { Dispose(); }

  // Takes a model, which is an operation that coroutines can wait for (AwaitModel.h). Throws an error if the previous
  // wait isn't over yet.
  template <class Model>
  Model& Create(std::unique_ptr<Model> model) {
    Model& held = *model;
    Hold(std::move(model));
    return held;
  }
  bool IsAwaiting() const { return _waiter && !_waiter->IsCompleted(); }
  // A coroutine that waits is ended too, and never resumes. Another wait may be created afterwards.
  void Dispose();

 private:
  void Hold(std::unique_ptr<IAsyncDispose> model);

  std::unique_ptr<IAsyncDispose> _waiter;
};

}  // namespace Tools
