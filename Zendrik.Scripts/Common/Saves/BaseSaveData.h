#pragma once

#include "Orvane.Framework/Events/Event.h"

namespace Zendrik::Game {

// A saved record that says when it has changed. A copy has its values, and none of its listeners.
class BaseSaveData {
 public:
  Framework::Event<> OnDirty;

  BaseSaveData() = default;
  BaseSaveData(const BaseSaveData&) {}
  BaseSaveData& operator=(const BaseSaveData&) { return *this; }

 protected:
  ~BaseSaveData() = default;
  void FireDirty() { OnDirty.Raise(); }
};

}  // namespace Zendrik::Game
