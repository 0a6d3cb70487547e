#pragma once

#include "Engine/Interface/Layout.h"
#include "Orvane.Framework/Promises/Cancellation.h"

namespace Zendrik::Game {

// Arranges the children of a layout group when code asks for it, for example after it has filled a list, and also once
// at the start.
class RecalculateLayoutMono : public Engine::Component {
 public:
  // Switches the layout group on, and arranges its children now.
  void Rebuild();
  Framework::Awaiter<> ForceRebuildAsync(Framework::CancellationToken token = {});  // in the next frame

  void OnStarted() override;
  static void DeclareFields(Framework::Fields<RecalculateLayoutMono> fields);

 private:
  Engine::LayoutGroup* Group() const { return _layout ? _layout.Get() : Owner().Find<Engine::LayoutGroup>(); }

  Engine::Ref<Engine::LayoutGroup> _layout;
};

}  // namespace Zendrik::Game
