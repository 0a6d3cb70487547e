#include "Zendrik.Scripts/Interface/Animations/AnimatedLayoutGroup.h"

#include "Engine/Interface/Layout.h"
#include "Orvane.Framework/Promises/Together.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<AnimatedLayoutGroup> classes;

}  // namespace

void AnimatedLayoutGroup::OnCreated() {
  for (auto* item : Owner().FindAllInChildren<IAnimatedLayoutItem>(Engine::Search::All)) _items.push_back(item);
}

void AnimatedLayoutGroup::OnEnabled() {
  for (const auto& item : _items) {
    if (item) _starts.push_back(item->Started.Listen(Framework::On<&AnimatedLayoutGroup::OnItemStarted>(this)));
  }
}

void AnimatedLayoutGroup::OnItemStarted(IAnimatedLayoutItem& item) {
  _latest = PlayAnimationAsync(item);
  Forget(*_latest);
}

// The items can be moved only while the layout group is off.
void AnimatedLayoutGroup::SetArranging(bool isArranging) {
  Engine::Ref(Owner().Find<Engine::LayoutGroup>())->SetEnabled(isArranging);
  if (isArranging) Engine::Layout::RebuildNow(Engine::Rectangle::Of(Owner()));
}

// Moves the other items aside smoothly, and then shows the new one.
Framework::Awaiter<> AnimatedLayoutGroup::PlayAnimationAsync(Engine::Ref<IAnimatedLayoutItem> item) {
  std::vector<Framework::Awaiter<>> running;
  for (const Move& move : FindMovesFor(*item)) {
    move.Item->Transform().SetLocalPosition(move.From);  // puts it back, because FindMovesFor has moved it
    running.push_back(move.Item->Move(move.To));
  }
  co_await Framework::AllOf(std::move(running));
  if (IsDestroyed()) co_return;

  // FindMovesFor has hidden the item again, and has switched the layout group off.
  if (item) item->SetState(true);
  SetArranging(true);
}

// Finds out to which places the other items have to move, so that there is room for this item.
std::vector<AnimatedLayoutGroup::Move> AnimatedLayoutGroup::FindMovesFor(IAnimatedLayoutItem& item) {
  std::vector<Move> moves;
  for (const auto& other : _items) {
    const bool isShown = other && other != &item && other->State();
    if (isShown) moves.push_back({.Item = other.Get(), .From = other->Transform().Local().Position, .To = {}});
  }

  // The item is shown only for a moment, so that the layout group makes room for it. Nothing is drawn meanwhile.
  item.SetState(true);
  SetArranging(true);
  for (Move& move : moves) move.To = move.Item->Transform().Local().Position;
  SetArranging(false);  // from now on, the items can be moved
  item.SetState(false);
  return moves;
}

}  // namespace Zendrik::Game
