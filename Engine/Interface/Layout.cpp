#include "Engine/Interface/Layout.h"

#include <vector>

#include "Engine/Interface/Graphic.h"

namespace Engine {
namespace {

const Register<LayoutElement, SizeFitter, HorizontalLayout, VerticalLayout, GridLayout> classes;

std::vector<Ref<Rectangle>> dirtyLayouts;
bool isRebuildingLayout = false;

bool IsInGroup(const Rectangle& rectangle) {
  const Rectangle* const parent = rectangle.Parent();
  const LayoutElement* const element = rectangle.Beside.Element;
  return parent && parent->Beside.Layout && !(element && element->Wishes().IgnoreLayout);
}

bool TakesSizeOfContent(const Rectangle& rectangle) {
  return rectangle.Beside.Fitter || rectangle.AnchorMin() != rectangle.AnchorMax();
}

}  // namespace

void Layout::MarkDirty(Rectangle& rectangle) {
  if (isRebuildingLayout) return;
  Rectangle* top = &rectangle;
  if (top->Parent() && top->Parent()->Beside.Layout) top = top->Parent();
  while (IsInGroup(*top) && top->Parent()->Beside.Layout->AsksChildren() && TakesSizeOfContent(*top))
    top = top->Parent();
  if (!top->Beside.Layout && !top->Beside.Fitter) return;
  if (!std::exchange(top->_needsLayout, true)) dirtyLayouts.emplace_back(top);
}

void Layout::RebuildDirty() {
  for (std::size_t i = 0; i < dirtyLayouts.size(); ++i) {
    Rectangle* const rectangle = dirtyLayouts[i].Get();
    if (rectangle && rectangle->_needsLayout) RebuildNow(*rectangle);
  }
  dirtyLayouts.clear();
}

void Layout::RebuildNow(Rectangle& rectangle) {
  struct Rebuilding {
    bool Before = std::exchange(isRebuildingLayout, true);
    ~Rebuilding() { isRebuildingLayout = Before; }
  };
  const Rect before = rectangle.Area();
  {
    const Rebuilding rebuilding;
    Arrange(rectangle, 0);
    Arrange(rectangle, 1);
  }
  if (rectangle.Area() != before && IsInGroup(rectangle)) MarkDirty(rectangle);
}

bool Layout::IsRebuilding() {
  return isRebuildingLayout;
}

void Layout::Arrange(Rectangle& rectangle, int axis) {
  rectangle._needsLayout = false;
  if (rectangle.Beside.Fitter && rectangle.Beside.Fitter->Fits(axis) &&
      !(IsInGroup(rectangle) && !rectangle.Parent()->Beside.Layout->AsksChildren())) {
    rectangle._givenSize[axis] = WishOf(rectangle, axis).Preferred;
    rectangle.Apply();
  }
  if (rectangle.Beside.Layout) rectangle.Beside.Layout->Arrange(axis);
  for (const auto& child : rectangle.Owner().Children()) {
    if (child->Rectangle() && child->IsActive()) Arrange(*child->Rectangle(), axis);
  }
}

SizeWish Layout::ContentOf(Rectangle& rectangle, int axis) {
  if (rectangle.Beside.Layout) return rectangle.Beside.Layout->Measure(axis);
  const float preferred = rectangle.Beside.Graphic ? rectangle.Beside.Graphic->PreferredSize(axis) : -1;
  return preferred < 0 ? SizeWish{.Flexible = 1} : SizeWish{.Preferred = preferred};
}

SizeWish Layout::WishOf(Rectangle& child, int axis) {
  SizeWish wish;
  if (child.Beside.Fitter && child.Beside.Fitter->Fits(axis)) {
    wish.Min = wish.Preferred = ContentOf(child, axis).Preferred;
  } else if (Along(child.AnchorMin(), axis) != Along(child.AnchorMax(), axis)) {
    wish = ContentOf(child, axis);
    wish.FillsAcross = true;
  } else {
    wish.Min = wish.Preferred = Along(child.Size(), axis);
  }
  if (!child.Beside.Element) return wish;

  const SizeWishes& given = child.Beside.Element->Wishes();
  const float min = axis == 0 ? given.MinWidth : given.MinHeight;
  const float preferred = axis == 0 ? given.PreferredWidth : given.PreferredHeight;
  const float flexible = axis == 0 ? given.FlexibleWidth : given.FlexibleHeight;
  if (preferred >= 0) wish = {.Preferred = preferred};
  if (min >= 0) wish.Min = min;
  if (flexible >= 0) {
    wish.Flexible = flexible;
    wish.FillsAcross = flexible > 0;
  }
  wish.Preferred = std::max(wish.Preferred, wish.Min);
  return wish;
}

void Layout::Place(Rectangle& child, int axis, float start, float size) {
  const float pivot = start + size * Along(child.Pivot(), axis);
  const Vector3& position = child.Owner().Local().Position;
  if (std::exchange(child._givenSize[axis], size) == size && pivot == (axis == 0 ? position.X : position.Y)) return;
  Anchoring place = child.Place();
  Along(place.Position, axis) = pivot - Along(child.AnchorPoint(), axis);
  child.SetPlace(place);
}

void SizeWishes::DeclareFields(Framework::Fields<SizeWishes> fields) {
  fields("MinWidth", &SizeWishes::MinWidth);
  fields("MinHeight", &SizeWishes::MinHeight);
  fields("PreferredWidth", &SizeWishes::PreferredWidth);
  fields("PreferredHeight", &SizeWishes::PreferredHeight);
  fields("FlexibleWidth", &SizeWishes::FlexibleWidth);
  fields("FlexibleHeight", &SizeWishes::FlexibleHeight);
  fields("IgnoreLayout", &SizeWishes::IgnoreLayout);
}

void LayoutElement::DeclareFields(Framework::Fields<LayoutElement> fields) {
  SizeWishes::DeclareFields(fields);
}

void LayoutElement::SetWishes(const SizeWishes& wishes) {
  static_cast<SizeWishes&>(*this) = wishes;
  Layout::MarkDirty(Rectangle());
}

void LayoutElement::OnEnabled() {
  Enter(&Engine::Rectangle::Neighbours::Element);
  Layout::MarkDirty(Rectangle());
}

void LayoutElement::OnDisabled() {
  Leave(&Engine::Rectangle::Neighbours::Element);
  Layout::MarkDirty(Rectangle());
}

void LayoutElement::OnAnimated() {
  Layout::MarkDirty(Rectangle());
}

void SizeFitter::DeclareFields(Framework::Fields<SizeFitter> fields) {
  fields("Fit", &SizeFitter::Fit);
}

void SizeFitter::OnEnabled() {
  Enter(&Engine::Rectangle::Neighbours::Fitter);
  Layout::MarkDirty(Rectangle());
}

void SizeFitter::OnDisabled() {
  Leave(&Engine::Rectangle::Neighbours::Fitter);
  Layout::MarkDirty(Rectangle());
}

void LayoutGroup::DeclareFields(Framework::Fields<LayoutGroup> fields) {
  fields("Padding", &LayoutGroup::_padding);
  fields("Align", &LayoutGroup::_align);
}

void LayoutGroup::SetAlign(Alignment align) {
  _align = align;
  Layout::MarkDirty(Rectangle());
}

void LayoutGroup::OnEnabled() {
  Enter(&Engine::Rectangle::Neighbours::Layout);
  Layout::MarkDirty(Rectangle());
}

void LayoutGroup::OnDisabled() {
  Leave(&Engine::Rectangle::Neighbours::Layout);
}

void LayoutGroup::OnAnimated() {
  Layout::MarkDirty(Rectangle());
}

void LayoutGroup::ForChildren(Framework::FunctionRef<void(Engine::Rectangle&)> call) const {
  for (const auto& child : Owner().Children()) {
    Engine::Rectangle* const rectangle = child->Rectangle();
    if (rectangle && child->IsActive() && !child->IsDestroyed() && IsInGroup(*rectangle)) call(*rectangle);
  }
}

float LayoutGroup::PaddingAlong(int axis) const {
  return axis == 0 ? _padding.Left + _padding.Right : _padding.Top + _padding.Bottom;
}

void LinearLayout::DeclareFields(Framework::Fields<LinearLayout> fields) {
  fields("Spacing", &LinearLayout::_spacing);
  LayoutGroup::DeclareFields(fields);
}

SizeWish LinearLayout::Measure(int axis) {
  SizeWish sum;
  int count = 0;
  ForChildren([&](Engine::Rectangle& child) {
    const SizeWish wish = Layout::WishOf(child, axis);
    ++count;
    if (axis == _axis) {
      sum.Min += wish.Min;
      sum.Preferred += wish.Preferred;
      sum.Flexible += wish.Flexible;
    } else {
      sum.Min = std::max(sum.Min, wish.Min);
      sum.Preferred = std::max(sum.Preferred, wish.Preferred);
    }
  });
  if (axis != _axis && count > 0 && sum.Preferred == 0) sum.Flexible = 1;
  const float around = PaddingAlong(axis) + (axis == _axis && count > 0 ? _spacing * static_cast<float>(count - 1) : 0);
  sum.Min += around;
  sum.Preferred += around;
  return sum;
}

void LinearLayout::Arrange(int axis) {
  const Rect inner = _padding.Inside(Rectangle().Area());
  const float room = Along(inner.Size(), axis), share = Along(ShareOf(_align), axis);
  if (axis != _axis) {
    return ForChildren([&](Engine::Rectangle& child) {
      const SizeWish wish = Layout::WishOf(child, axis);
      const float size = std::max(wish.Min, wish.FillsAcross ? room : std::min(wish.Preferred, room));
      Layout::Place(child, axis, Along(inner.Min, axis) + (room - size) * share, size);
    });
  }

  // First all get their least size, then what they prefer, and the flexible ones share the rest.
  const SizeWish all = Measure(axis);
  const float whole = room + PaddingAlong(axis);
  const float granted =
      all.Preferred > all.Min ? std::clamp((whole - all.Min) / (all.Preferred - all.Min), 0.f, 1.f) : 1;
  const float extra = all.Flexible > 0 ? std::max(whole - all.Preferred, 0.f) / all.Flexible : 0;
  const float left = whole - (Lerp(all.Min, all.Preferred, granted) + extra * all.Flexible);
  float edge = axis == 0 ? inner.Min.X + left * share : inner.Max.Y - left * (1 - share);
  ForChildren([&](Engine::Rectangle& child) {
    const SizeWish wish = Layout::WishOf(child, axis);
    const float size = Lerp(wish.Min, wish.Preferred, granted) + extra * wish.Flexible;
    Layout::Place(child, axis, axis == 0 ? edge : edge - size, size);
    edge += axis == 0 ? size + _spacing : -size - _spacing;
  });
}

void GridLayout::DeclareFields(Framework::Fields<GridLayout> fields) {
  fields("CellSize", &GridLayout::_cellSize);
  fields("Spacing", &GridLayout::_spacing);
  fields("Columns", &GridLayout::_columns);
  LayoutGroup::DeclareFields(fields);
}

void GridLayout::SetCellSize(Vector2 size) {
  _cellSize = size;
  Layout::MarkDirty(Rectangle());
}

// Columns and rows.
IntVector2 GridLayout::Cells(bool hasWidth) const {
  int count = 0;
  ForChildren([&](Engine::Rectangle&) { ++count; });
  if (count == 0) return {};
  int columns = _columns > 0 ? std::min(_columns, count) : count;
  const float step = _cellSize.X + _spacing.X;
  if (_columns <= 0 && hasWidth && step > 0) {
    const float fitting = (Rectangle().Area().Width() - PaddingAlong(0) + _spacing.X + 0.01f) / step;
    columns = static_cast<int>(std::clamp(fitting, 1.f, static_cast<float>(count)));
  }
  return {columns, (count + columns - 1) / columns};
}

SizeWish GridLayout::Measure(int axis) {
  const IntVector2 cells = Cells(axis == 1);
  const auto count = static_cast<float>(axis == 0 ? cells.X : cells.Y);
  const float size = count * Along(_cellSize, axis) + std::max(count - 1, 0.f) * Along(_spacing, axis);
  const float least = axis == 0 && _columns <= 0 ? std::min(size, _cellSize.X) : size;
  return {least + PaddingAlong(axis), size + PaddingAlong(axis)};
}

void GridLayout::Arrange(int axis) {
  const IntVector2 cells = Cells(true);
  const Rect inner = _padding.Inside(Rectangle().Area());
  const Vector2 step = _cellSize + _spacing;
  const Vector2 used = step * Vector2{static_cast<float>(cells.X), static_cast<float>(cells.Y)} - _spacing;
  const Vector2 corner = inner.Min + (inner.Size() - used) * ShareOf(_align);
  int index = 0;
  ForChildren([&](Engine::Rectangle& child) {
    const Vector2 cell{static_cast<float>(index % cells.X), static_cast<float>(cells.Y - 1 - index / cells.X)};
    Layout::Place(child, axis, Along(corner + step * cell, axis), Along(_cellSize, axis));
    ++index;
  });
}

}  // namespace Engine
