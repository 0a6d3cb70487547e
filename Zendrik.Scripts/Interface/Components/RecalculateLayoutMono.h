#pragma once

#include "Engine/Interface/Layout.h"
#include "Orvane.Framework/Promises/Cancellation.h"

namespace Zendrik::Game {

// Rebuilds a layout group, by default the one on its object: once at its start, and whenever a list has been filled.
class RecalculateLayoutMono : public Engine::Component {
 public:
  // Switches the group on. Does nothing without one.
  void Rebuild();
  // In the next frame.
  Framework::Awaiter<> ForceRebuildAsync(Framework::CancellationToken token = {});

  void OnStarted() override;
  static void DeclareFields(Framework::Fields<RecalculateLayoutMono> fields);

 private:
  Engine::LayoutGroup* Group() const { return _layout ? _layout.Get() : Owner().Find<Engine::LayoutGroup>(); }

  Engine::Ref<Engine::LayoutGroup> _layout;
};

}  // namespace Zendrik::Game
