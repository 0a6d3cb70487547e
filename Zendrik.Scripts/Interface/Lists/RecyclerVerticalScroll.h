#pragma once

#include <functional>
#include <map>
#include <vector>

#include "Engine/Interface/ScrollView.h"

namespace Zendrik::Game {

// Shows one row of a RecyclerVerticalScroll (below), a long list. When this row can't be seen any more, the item can be
// used for another one.
class IScrollItem {
 public:
  virtual ~IScrollItem() = default;

  virtual Engine::Rectangle& ItemRoot() = 0;
  virtual void Init(int position) = 0;  // shows the row with this index
  // Called when the row can't be seen any more.
  virtual void Release(int position) = 0;
};

// A long list that the player can scroll. Only the rows that can be seen exist, and a few more above and below, so
// scrolling stays fast. The scroll view's content must not have a layout group.
class RecyclerVerticalScroll {
 public:
  // `buffer` is the number of rows that exist above and below those that can be seen. `heights` has the height of each
  // row, including the space below it. The item that `createItem` returns must exist until its Release is called.
  RecyclerVerticalScroll(int buffer, Engine::ScrollView& scrollView, const std::vector<float>& heights,
                         std::function<IScrollItem&(int position)> createItem);
  ~RecyclerVerticalScroll();

  // Call this when the data of the list has changed.
  void Refresh() const;

 private:
  void OnScroll(Engine::Vector2);
  void ReleaseOutside(int first, int last);
  void CreateRow(int position);

  int _buffer;
  Engine::Ref<Engine::ScrollView> _scrollView;
  // The distance of each row from the top of the list, and as the last entry the height of the list.
  std::vector<double> _tops;
  std::function<IScrollItem&(int)> _createItem;
  std::map<int, IScrollItem*> _activeObjects;
  Framework::Subscription _scrolling;
};

}  // namespace Zendrik::Game
