#pragma once

#include <functional>
#include <map>
#include <vector>

#include "Engine/Interface/ScrollView.h"

namespace Zendrik::Game {

// An item of a RecyclerVerticalScroll (below), a long list. The item shows one row of the list. When this row can't be
// seen any more, the item can be used for another row.
class IScrollItem {
 public:
  virtual ~IScrollItem() = default;

  virtual Engine::Rectangle& ItemRoot() = 0;
  // Shows the row with this index.
  virtual void Init(int position) = 0;
  // Called when the row can't be seen any more. The owner can hide the item, or keep it for another row.
  virtual void Release(int position) = 0;
};

// A long list that the player can scroll. Only the rows that can be seen exist, and a few more above and below, so
// scrolling stays fast however long the list is. This class sets the positions of the rows and the height of the scroll
// view's content. So the content must not have a layout group.
class RecyclerVerticalScroll {
 public:
  // `buffer` is the number of rows that exist above and below those that can be seen. `heights` has the height of each
  // row of the list, including the space below it. `createItem` returns an item that shows a row. The item must exist
  // until its Release is called.
  RecyclerVerticalScroll(int buffer, Engine::ScrollView& scrollView, const std::vector<float>& heights,
                         std::function<IScrollItem&(int position)> createItem);
  ~RecyclerVerticalScroll();

  // Calls Init of all items again. Call this when the data of the list has changed.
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
