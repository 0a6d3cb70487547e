#pragma once

#include <functional>
#include <map>
#include <vector>

#include "Engine/Interface/ScrollView.h"

namespace Zendrik::Game {

class IScrollItem {
 public:
  virtual ~IScrollItem() = default;

  virtual Engine::Rectangle& ItemRoot() = 0;
  // Shows what is at that position of the list.
  virtual void Init(int position) = 0;
  // It is the owner's again, to be hidden or pooled.
  virtual void Release(int position) = 0;
};

// A long list of which only the rows in sight exist, and so many more on either side. It places them itself and gives
// the scroll view's content its height, so the content has no layout of its own. Scrolling costs the same however long
// the list is.
class RecyclerVerticalScroll {
 public:
  // The heights are those of all rows, with the room below each. An item stays valid until its release.
  RecyclerVerticalScroll(int buffer, Engine::ScrollView& scrollView, const std::vector<float>& heights,
                         std::function<IScrollItem&(int position)> createItem);
  ~RecyclerVerticalScroll();

  // Has the rows that exist show their data again.
  void Refresh() const;

 private:
  void OnScroll(Engine::Vector2);
  void ReleaseOutside(int first, int last);

  int _buffer;
  Engine::Ref<Engine::ScrollView> _scrollView;
  std::vector<double> _tops;  // of each row from the content's, and the end of the last
  std::function<IScrollItem&(int)> _createItem;
  std::map<int, IScrollItem*> _activeObjects;
  Framework::Subscription _scrolling;
};

}  // namespace Zendrik::Game
