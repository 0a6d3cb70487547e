#include "Zendrik.Scripts/Interface/Lists/RecyclerVerticalScroll.h"

#include <algorithm>

namespace Zendrik::Game {

RecyclerVerticalScroll::RecyclerVerticalScroll(int buffer, Engine::ScrollView& scrollView,
                                               const std::vector<float>& heights,
                                               std::function<IScrollItem&(int)> createItem)
    : _buffer(buffer),
      _scrollView(scrollView),
      _tops{0},
      _createItem(std::move(createItem)),
      _scrolling(scrollView.Changed.Listen(Framework::On<&RecyclerVerticalScroll::OnScroll>(this))) {
  for (const float height : heights) _tops.push_back(_tops.back() + height);
  Engine::Ref(scrollView.Content())->SetPlace({{0, 1}, {1, 1}, {0.5f, 1}, {0, static_cast<float>(_tops.back())}, {}});
  OnScroll({});
}

RecyclerVerticalScroll::~RecyclerVerticalScroll() {
  ReleaseOutside(0, -1);
}

void RecyclerVerticalScroll::Refresh() const {
  for (const auto& [position, item] : _activeObjects) item->Init(position);
}

void RecyclerVerticalScroll::ReleaseOutside(int first, int last) {
  while (!_activeObjects.empty() && (_activeObjects.begin()->first < first || _activeObjects.rbegin()->first > last)) {
    const auto gone = _activeObjects.extract(_activeObjects.begin()->first < first ? _activeObjects.begin()
                                                                                   : std::prev(_activeObjects.end()));
    gone.mapped()->Release(gone.key());
  }
}

void RecyclerVerticalScroll::OnScroll(Engine::Vector2) {
  Engine::Rectangle& content = *_scrollView->Content();
  const double top = content.Position().Y, bottom = top + _scrollView->Viewport().Area().Size().Y;
  const auto rowAt = [&](double depth) {
    return static_cast<int>(std::ranges::upper_bound(_tops, depth) - _tops.begin()) - 1;
  };
  const int first = std::max(rowAt(top) - _buffer, 0);
  const int last = std::min(rowAt(bottom) + _buffer, static_cast<int>(_tops.size()) - 2);
  ReleaseOutside(first, last);
  for (int position = first; position <= last; ++position) {
    if (_activeObjects.contains(position)) continue;
    IScrollItem& item = _createItem(position);
    item.Init(position);
    _activeObjects[position] = &item;
    Engine::Rectangle& root = item.ItemRoot();
    if (root.Owner().Parent() != &content.Owner()) root.Owner().SetParent(&content.Owner());
    root.SetPlace({{0, 1}, {1, 1}, {0.5f, 1}, root.Size(), {0, static_cast<float>(-_tops[position])}});
  }
}

}  // namespace Zendrik::Game
