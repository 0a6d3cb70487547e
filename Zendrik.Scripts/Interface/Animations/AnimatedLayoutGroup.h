#pragma once

#include <optional>
#include <vector>

#include "Engine/Log/Log.h"
#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

// The base of the items of an AnimatedLayoutGroup. Each item has a component on its object that derives from this
// class.
class IAnimatedLayoutItem {
 public:
  virtual ~IAnimatedLayoutItem() = default;

  // Raised when the item wants to be shown.
  Engine::Signal<IAnimatedLayoutItem&> Started;

  // Returns the item's object.
  virtual Engine::Object& Transform() const = 0;
  // State returns whether the item is shown, and SetState shows or hides it.
  virtual bool State() const = 0;
  virtual void SetState(bool isShown) = 0;
  // Moves the item smoothly to another position in its parent.
  virtual Framework::Awaiter<> Move(Engine::Vector3 destination) = 0;
};

// Makes room for new items of a layout group smoothly: when an item wants to be shown, the others first move to their
// new places, and then it appears. This component stands on the object of the layout group. Only items that exist from
// the start are moved.
class AnimatedLayoutGroup : public Engine::Component {
 public:
  // Waits until the newest item is visible, that is, the last one that has raised Started.
  Framework::Awaiter<> WaitAnimation() const { return _latest.value_or(Framework::ToAsync()); }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { _starts.clear(); }

 private:
  // Says where an item was, and where it has to be when another item is shown too.
  struct Move {
    IAnimatedLayoutItem* Item;
    Engine::Vector3 From, To;
  };

  void OnItemStarted(IAnimatedLayoutItem& item);
  Framework::Awaiter<> PlayAnimationAsync(Engine::Ref<IAnimatedLayoutItem> item);
  std::vector<Move> FindMovesFor(IAnimatedLayoutItem& item);
  void SetArranging(bool isArranging);

  std::vector<Engine::Ref<IAnimatedLayoutItem>> _items;
  std::vector<Framework::Subscription> _starts;
  std::optional<Framework::Awaiter<>> _latest;
};

}  // namespace Zendrik::Game
