#pragma once

#include "Engine/Interface/Layout.h"
#include "Orvane.Framework/Promises/Cancellation.h"

namespace Zendrik::Game {

// Arranges the children of a layout group again when code asks for it, for example after it has filled a list, and also
// once at the start. The JSON file can name the group. By default, it is the one on the same object.
class RecalculateLayoutMono : public Engine::Component {
 public:
  // Arranges the children now, and switches the layout group on. Does nothing if there is no layout group.
  void Rebuild();
  // Arranges the children in the next frame.
  Framework::Awaiter<> ForceRebuildAsync(Framework::CancellationToken token = {});

  void OnStarted() override;
  static void DeclareFields(Framework::Fields<RecalculateLayoutMono> fields);

 private:
  Engine::LayoutGroup* Group() const { return _layout ? _layout.Get() : Owner().Find<Engine::LayoutGroup>(); }

  Engine::Ref<Engine::LayoutGroup> _layout;
};

}  // namespace Zendrik::Game
