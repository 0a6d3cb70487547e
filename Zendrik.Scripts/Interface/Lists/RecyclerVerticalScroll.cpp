#include "Zendrik.Scripts/Interface/Lists/RecyclerVerticalScroll.h"

#include <algorithm>

namespace Zendrik::Game {
namespace {

// The rectangle is as wide as its parent. `y` is 0 at the parent's top, and negative below it.
Engine::Anchoring AtTop(Engine::Vector2 size, float y) {
  return {.AnchorMin = {0, 1}, .AnchorMax = {1, 1}, .Pivot = {0.5f, 1}, .Size = size, .Position = {0, y}};
}

}  // namespace

RecyclerVerticalScroll::RecyclerVerticalScroll(int buffer, Engine::ScrollView& scrollView,
                                               const std::vector<float>& heights,
                                               std::function<IScrollItem&(int)> createItem)
    : _buffer(buffer),
      _scrollView(scrollView),
      _tops{0},
      _createItem(std::move(createItem)),
      _scrolling(scrollView.Changed.Listen(Framework::On<&RecyclerVerticalScroll::OnScroll>(this))) {
  for (const float height : heights) _tops.push_back(_tops.back() + height);

  // The content is as wide as the scroll view, and as high as all rows together.
  const auto totalHeight = static_cast<float>(_tops.back());
  Engine::Ref(scrollView.Content())->SetPlace(AtTop({0, totalHeight}, /*y=*/0));
  OnScroll({});
}

RecyclerVerticalScroll::~RecyclerVerticalScroll() {
  ReleaseOutside(0, -1);  // releases all rows
}

void RecyclerVerticalScroll::Refresh() const {
  for (const auto& [position, item] : _activeObjects) item->Init(position);
}

// `_activeObjects` is sorted by the indices of the rows, so the rows before `first` and after `last` can only be at its
// beginning and at its end.
void RecyclerVerticalScroll::ReleaseOutside(int first, int last) {
  while (!_activeObjects.empty()) {
    const auto top = _activeObjects.begin();
    const auto bottom = std::prev(_activeObjects.end());
    const bool isTopOutside = top->first < first;
    const bool isBottomOutside = bottom->first > last;
    if (!isTopOutside && !isBottomOutside) return;

    // Take the row out before its Release, which may call this class again.
    const auto released = _activeObjects.extract(isTopOutside ? top : bottom);
    released.mapped()->Release(released.key());
  }
}

// Only those rows exist that can be seen, and `_buffer` more above and below them.
void RecyclerVerticalScroll::OnScroll(Engine::Vector2) {
  // The part of the list that can be seen lies between these distances from the top. The content has moved up by as
  // much as the player has scrolled.
  const double top = _scrollView->Content()->Position().Y;
  const double bottom = top + _scrollView->Viewport().Area().Size().Y;

  // _tops has the distance from the top at which each row begins.
  const auto rowAt = [&](double distance) {
    return static_cast<int>(std::ranges::upper_bound(_tops, distance) - _tops.begin()) - 1;
  };
  const int lastRow = static_cast<int>(_tops.size()) - 2;  // the last entry of _tops is the end of the list
  const int first = std::max(rowAt(top) - _buffer, 0);
  const int last = std::min(rowAt(bottom) + _buffer, lastRow);

  ReleaseOutside(first, last);
  for (int position = first; position <= last; ++position) {
    const bool exists = _activeObjects.contains(position);
    if (!exists) CreateRow(position);
  }
}

void RecyclerVerticalScroll::CreateRow(int position) {
  IScrollItem& item = _createItem(position);
  item.Init(position);
  _activeObjects[position] = &item;

  Engine::Object& content = _scrollView->Content()->Owner();
  Engine::Rectangle& root = item.ItemRoot();
  if (root.Owner().Parent() != &content) root.Owner().SetParent(&content);

  // Y grows upwards, so a row that begins 100 below the top of the list is at -100.
  root.SetPlace(AtTop(root.Size(), static_cast<float>(-_tops[position])));
}

}  // namespace Zendrik::Game
