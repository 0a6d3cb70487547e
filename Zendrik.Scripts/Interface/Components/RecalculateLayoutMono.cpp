/*
 * Arranges the children of a layout group on request, either at once or one frame later, and also
 * at the start if the group is already switched on.
 */
#include "Zendrik.Scripts/Interface/Components/RecalculateLayoutMono.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<RecalculateLayoutMono> classes;

}  // namespace

void RecalculateLayoutMono::Rebuild() {
  Engine::LayoutGroup* const group = Group();
  if (!group) return;
  group->SetEnabled(true);
  Engine::Layout::RebuildNow(group->Rectangle());
}

Framework::Awaiter<> RecalculateLayoutMono::ForceRebuildAsync(Framework::CancellationToken token) {
  co_await Engine::NextFrame(token);
  // The component may have been destroyed while this waited for the next frame.
  if (!IsDestroyed()) Rebuild();
}

void RecalculateLayoutMono::OnStarted() {
  if (Group() && Group()->IsEnabled()) Rebuild();
}

void RecalculateLayoutMono::DeclareFields(Framework::Fields<RecalculateLayoutMono> fields) {
  fields("Layout", &RecalculateLayoutMono::_layout);
}

}  // namespace Zendrik::Game
