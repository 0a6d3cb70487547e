#pragma once

#include "Orvane.Framework/Events/Event.h"

namespace Zendrik::Game {

// The base of a saved record that raises OnDirty when it has changed. A copy of the record has the same values, but the
// listeners stay with the original.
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
