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

// Switches the layout group on or off. While it is on, it arranges all items. While it is off, the items can be moved.
void AnimatedLayoutGroup::SetArranging(bool isArranging) {
  Engine::Ref(Owner().Find<Engine::LayoutGroup>())->SetEnabled(isArranging);
  if (isArranging) Engine::Layout::RebuildNow(Engine::Rectangle::Of(Owner()));
}

// Moves the other items of the layout group smoothly, to make room for a new one, and then shows the new one.
Framework::Awaiter<> AnimatedLayoutGroup::PlayAnimationAsync(Engine::Ref<IAnimatedLayoutItem> item) {
  std::vector<Framework::Awaiter<>> running;
  for (const Move& move : FindMovesFor(*item)) {
    move.Item->Transform().SetLocalPosition(move.From);  // puts it back, because FindMovesFor has moved it
    running.push_back(move.Item->Move(move.To));         // moves it to its new place smoothly
  }
  co_await Framework::AllOf(std::move(running));
  if (IsDestroyed()) co_return;

  // Show the new item for good, and let the layout group arrange the items again. FindMovesFor has switched this off.
  if (item) item->SetState(true);
  SetArranging(true);
}

// Finds out to which places the other items have to move, so that there is room for this item. For this, shows the item
// for a moment, and then hides it again.
std::vector<AnimatedLayoutGroup::Move> AnimatedLayoutGroup::FindMovesFor(IAnimatedLayoutItem& item) {
  std::vector<Move> moves;
  for (const auto& other : _items) {
    const bool isShown = other && other != &item && other->State();
    if (isShown) moves.push_back({.Item = other.Get(), .From = other->Transform().Local().Position, .To = {}});
  }

  // Show the item, let the layout group arrange all items, and read where the other items are then. The item is hidden
  // again before anything is drawn.
  item.SetState(true);
  SetArranging(true);
  for (Move& move : moves) move.To = move.Item->Transform().Local().Position;
  SetArranging(false);  // from now on, the items can be moved
  item.SetState(false);
  return moves;
}

}  // namespace Zendrik::Game
