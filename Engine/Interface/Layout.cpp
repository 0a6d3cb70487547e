#include "Engine/Interface/Layout.h"

#include <vector>

#include "Engine/Interface/Graphic.h"

namespace Engine {
namespace {

const Register<LayoutElement, SizeFitter, HorizontalLayout, VerticalLayout, GridLayout> classes;

std::vector<Ref<Rectangle>> dirtyLayouts;  // those that have to be arranged again
bool isRebuildingLayout = false;

bool IsInGroup(const Rectangle& rectangle) {
  const Rectangle* const parent = rectangle.Parent();
  const LayoutElement* const element = rectangle.Components.Element;
  const bool ignoresLayout = element && element->Wishes().IgnoreLayout;
  return parent && parent->Components.Layout && !ignoresLayout;
}

// A SizeFitter makes a rectangle as large as its text or its children need. A stretched rectangle has no size of its
// own, so the group in which it lies asks how much room its text or its children need.
bool TakesSizeOfContent(const Rectangle& rectangle) {
  const bool isStretched = rectangle.AnchorMin() != rectangle.AnchorMax();
  return rectangle.Components.Fitter || isStretched;
}

}  // namespace

void Layout::MarkDirty(Rectangle& rectangle) {
  if (isRebuildingLayout) return;  // the layout itself has made this change

  // Finds the topmost group that has to be arranged again. The search begins at the group in which the rectangle lies.
  // If the size of this group depends on its children, the group around it has to be arranged too, and so on.
  Rectangle* top = &rectangle;
  if (top->Parent() && top->Parent()->Components.Layout) top = top->Parent();
  const auto mattersToGroupAround = [](const Rectangle& group) {
    return IsInGroup(group) && group.Parent()->Components.Layout->AsksChildren() && TakesSizeOfContent(group);
  };
  while (mattersToGroupAround(*top)) top = top->Parent();

  const bool hasLayout = top->Components.Layout || top->Components.Fitter;
  if (!hasLayout || top->_needsLayout) return;
  top->_needsLayout = true;
  dirtyLayouts.emplace_back(top);
}

void Layout::RebuildDirty() {
  // Arranging one rectangle may add others to the end of the list, so the loop goes on until no more are added.
  for (std::size_t i = 0; i < dirtyLayouts.size(); ++i) {
    Rectangle* const rectangle = dirtyLayouts[i].Get();
    if (rectangle && rectangle->_needsLayout) RebuildNow(*rectangle);
  }
  dirtyLayouts.clear();
}

void Layout::RebuildNow(Rectangle& rectangle) {
  // The layout changes rectangles itself, and must not be started again by these changes. So MarkDirty does nothing as
  // long as an object of this type exists.
  struct Rebuilding {
    bool Before = std::exchange(isRebuildingLayout, true);
    ~Rebuilding() { isRebuildingLayout = Before; }
  };

  const Rect before = rectangle.Area();
  {
    const Rebuilding rebuilding;
    Arrange(rectangle, 0);  // the widths come first, because the height of a text depends on its width
    Arrange(rectangle, 1);
  }

  // If the rectangle itself has got another size, the group around it has to be arranged too.
  if (rectangle.Area() != before && IsInGroup(rectangle)) MarkDirty(rectangle);
}

bool Layout::IsRebuilding() {
  return isRebuildingLayout;
}

// Decides the widths (axis 0) or the heights (axis 1) of a rectangle and all below it.
void Layout::Arrange(Rectangle& rectangle, int axis) {
  rectangle._needsLayout = false;

  // A fitter makes the rectangle as large as its content, unless it lies in a grid, in which all cells are equal.
  const SizeFitter* const fitter = rectangle.Components.Fitter;
  const bool isInGrid = IsInGroup(rectangle) && !rectangle.Parent()->Components.Layout->AsksChildren();
  if (fitter && fitter->Fits(axis) && !isInGrid) {
    rectangle._givenSize[axis] = WishOf(rectangle, axis).Preferred;
    rectangle.UpdateArea();
  }

  if (rectangle.Components.Layout) rectangle.Components.Layout->Arrange(axis);
  for (const auto& child : rectangle.Owner().Children()) {
    if (child->Rectangle() && child->IsActive()) Arrange(*child->Rectangle(), axis);
  }
}

// Returns how wide (axis 0) or how high (axis 1) the content of a rectangle wants to be.
SizeWish Layout::ContentOf(Rectangle& rectangle, int axis) {
  if (rectangle.Components.Layout) return rectangle.Components.Layout->Measure(axis);

  const float preferred = rectangle.Components.Graphic ? rectangle.Components.Graphic->PreferredSize(axis) : -1;
  const bool takesAnySize = preferred < 0;  // as an image does
  return takesAnySize ? SizeWish{.Flexible = 1} : SizeWish{.Preferred = preferred};
}

// Returns how wide (axis 0) or how high (axis 1) a child wants to be. For the width in a row, `Flexible` is its share
// of what the others leave. For the height in a row, FillsAcross makes it as high as the row. In a column, it is the
// other way round.
SizeWish Layout::WishOf(Rectangle& child, int axis) {
  const bool isFitted = child.Components.Fitter && child.Components.Fitter->Fits(axis);
  const bool isStretched = Along(child.AnchorMin(), axis) != Along(child.AnchorMax(), axis);
  // A SizeFitter asks for exactly what the content needs. A stretched child has no size of its own, so it asks for the
  // same, but may also get more. Any other child keeps the size of its rectangle.
  SizeWish wish;
  if (isFitted) {
    wish.Min = wish.Preferred = ContentOf(child, axis).Preferred;
  } else if (isStretched) {
    wish = ContentOf(child, axis);  // `Flexible` is set if the content takes any size, as an image does
    wish.FillsAcross = true;
  } else {
    wish.Min = wish.Preferred = Along(child.Size(), axis);
  }
  if (!child.Components.Element) return wish;

  // A LayoutElement on the child can ask for other sizes. It leaves those at -1 that it doesn't care about. But if it
  // has a preferred size, this replaces the whole wish, so the child isn't stretched any more.
  const SizeWishes& given = child.Components.Element->Wishes();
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

// Gives a child its width and left edge (axis 0), or its height and lower edge (axis 1).
void Layout::Place(Rectangle& child, int axis, float start, float size) {
  const float pivot = start + size * Along(child.Pivot(), axis);
  const Vector3& position = child.Owner().Local().Position;
  const bool hasSameSize = child._givenSize[axis] == size;
  const bool hasSamePlace = pivot == (axis == 0 ? position.X : position.Y);
  child._givenSize[axis] = size;
  if (hasSameSize && hasSamePlace) return;

  // `pivot` is a place in the parent, but the position of a rectangle is relative to its anchors.
  Anchoring place = child.Place();
  Along(place.Position, axis) = pivot - Along(child.AnchorPoint(), axis);
  child.SetPlace(place);  // also makes the child as large as _givenSize says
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
  Enter(&Engine::Rectangle::KnownComponents::Element);
  Layout::MarkDirty(Rectangle());
}

void LayoutElement::OnDisabled() {
  Leave(&Engine::Rectangle::KnownComponents::Element);
  Layout::MarkDirty(Rectangle());
}

void LayoutElement::OnAnimated() {
  Layout::MarkDirty(Rectangle());
}

void SizeFitter::DeclareFields(Framework::Fields<SizeFitter> fields) {
  fields("Fit", &SizeFitter::Fit);
}

void SizeFitter::OnEnabled() {
  Enter(&Engine::Rectangle::KnownComponents::Fitter);
  Layout::MarkDirty(Rectangle());
}

void SizeFitter::OnDisabled() {
  Leave(&Engine::Rectangle::KnownComponents::Fitter);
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
  Enter(&Engine::Rectangle::KnownComponents::Layout);
  Layout::MarkDirty(Rectangle());
}

void LayoutGroup::OnDisabled() {
  Leave(&Engine::Rectangle::KnownComponents::Layout);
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

// Returns how wide (axis 0) or how high (axis 1) the row or column has to be for its children.
SizeWish LinearLayout::Measure(int axis) {
  const bool isAlong = axis == _axis;  // the width of a row, or the height of a column
  SizeWish all;
  int count = 0;
  ForChildren([&](Engine::Rectangle& child) {
    const SizeWish wish = Layout::WishOf(child, axis);
    ++count;
    if (isAlong) {
      all.Min += wish.Min;
      all.Preferred += wish.Preferred;
      all.Flexible += wish.Flexible;
    } else {
      all.Min = std::max(all.Min, wish.Min);
      all.Preferred = std::max(all.Preferred, wish.Preferred);
    }
  });
  // Children without a size of their own, such as images, get as high as their row. If there are no others, the row
  // doesn't need any height either, and takes whatever there is. The same is true for the width of a column.
  if (!isAlong && count > 0 && all.Preferred == 0) all.Flexible = 1;

  const float gaps = isAlong && count > 0 ? _spacing * static_cast<float>(count - 1) : 0;
  const float around = PaddingAlong(axis) + gaps;
  all.Min += around;
  all.Preferred += around;
  return all;
}

// Along a row or a column, the children follow each other. In the other direction, each child is placed on its own.
void LinearLayout::Arrange(int axis) {
  if (axis == _axis) {
    ArrangeAlong(axis);
  } else {
    ArrangeAcross(axis);
  }
}

// Gives the children of a row their heights, or those of a column their widths. The size of one child doesn't depend on
// the other children.
void LinearLayout::ArrangeAcross(int axis) {
  const Rect inner = _padding.Inside(Rectangle().Area());
  const float room = Along(inner.Size(), axis), alignment = Along(AlignmentPoint(_align), axis);
  ForChildren([&](Engine::Rectangle& child) {
    const SizeWish wish = Layout::WishOf(child, axis);
    const float size = std::max(wish.Min, wish.FillsAcross ? room : std::min(wish.Preferred, room));
    Layout::Place(child, axis, Along(inner.Min, axis) + (room - size) * alignment, size);
  });
}

// Places the children of a row from left to right, or those of a column from top to bottom.
void LinearLayout::ArrangeAlong(int axis) {
  const Rect inner = _padding.Inside(Rectangle().Area());
  const float room = Along(inner.Size(), axis) + PaddingAlong(axis);  // the whole area, as `all` contains the padding
  const SizeWish all = Measure(axis);

  // If the room is too small for all preferred sizes, each child gets a size between its smallest and its preferred
  // one. `granted` is 0 for the smallest, and 1 for the preferred one.
  const float granted =
      all.Preferred > all.Min ? std::clamp((room - all.Min) / (all.Preferred - all.Min), 0.f, 1.f) : 1;
  // If the room is larger, a child with a `Flexible` of 1 gets `extra` in addition, and one with 2 gets twice as much.
  const float extra = all.Flexible > 0 ? std::max(room - all.Preferred, 0.f) / all.Flexible : 0;

  // If there is no flexible child, some room may remain unused. The alignment says how much of this room lies in front
  // of the first child. It is 0 at the left and at the bottom, but a column begins at the top.
  const float unused = room - (Lerp(all.Min, all.Preferred, granted) + extra * all.Flexible);
  const float alignment = Along(AlignmentPoint(_align), axis);
  const float shareInFront = axis == 0 ? alignment : 1 - alignment;
  float edge = axis == 0 ? inner.Min.X + unused * shareInFront : inner.Max.Y - unused * shareInFront;
  ForChildren([&](Engine::Rectangle& child) {
    const SizeWish wish = Layout::WishOf(child, axis);
    const float size = Lerp(wish.Min, wish.Preferred, granted) + extra * wish.Flexible;
    if (axis == 0) {
      Layout::Place(child, axis, edge, size);
      edge += size + _spacing;
    } else {
      Layout::Place(child, axis, edge - size, size);
      edge -= size + _spacing;
    }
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

// As long as the width of the grid isn't decided, `hasWidth` is false, and all children are in one row, unless
// `Columns` is set.
IntVector2 GridLayout::Cells(bool hasWidth) const {
  int count = 0;
  ForChildren([&](Engine::Rectangle&) { ++count; });
  if (count == 0) return {};

  int columns = _columns > 0 ? std::min(_columns, count) : count;
  const float step = _cellSize.X + _spacing.X;  // from one column to the next
  if (_columns <= 0 && hasWidth && step > 0) {
    // There are as many columns as fit into the width. A column and the gap behind it need the width `step`. The last
    // column needs no gap, so the width of one gap is added to the room.
    constexpr float tolerance = 0.01f;  // for rounding errors
    const float fitting = (Rectangle().Area().Width() - PaddingAlong(0) + _spacing.X + tolerance) / step;
    columns = static_cast<int>(std::clamp(fitting, 1.f, static_cast<float>(count)));
  }
  const int rows = (count + columns - 1) / columns;  // rounded up
  return {columns, rows};
}

// Returns how wide (axis 0) or how high (axis 1) the grid has to be for its cells.
SizeWish GridLayout::Measure(int axis) {
  const bool hasWidth = axis == 1;  // heights are asked for when all widths are decided
  const IntVector2 cells = Cells(hasWidth);
  const auto count = static_cast<float>(axis == 0 ? cells.X : cells.Y);
  const float size = count * Along(_cellSize, axis) + std::max(count - 1, 0.f) * Along(_spacing, axis);

  // If the number of columns isn't fixed, the grid can be as narrow as a single cell.
  const float min = axis == 0 && _columns <= 0 ? std::min(size, _cellSize.X) : size;
  return {.Min = min + PaddingAlong(axis), .Preferred = size + PaddingAlong(axis)};
}

void GridLayout::Arrange(int axis) {
  const IntVector2 cells = Cells(/*hasWidth=*/true);
  const Rect inner = _padding.Inside(Rectangle().Area());
  const Vector2 step = _cellSize + _spacing;
  // `used` is how much room all cells take up.
  const Vector2 used = step * Vector2{static_cast<float>(cells.X), static_cast<float>(cells.Y)} - _spacing;
  const Vector2 lowerLeft = inner.Min + (inner.Size() - used) * AlignmentPoint(_align);
  int index = 0;
  ForChildren([&](Engine::Rectangle& child) {
    const int column = index % cells.X, rowFromTop = index / cells.X;
    const Vector2 cell{static_cast<float>(column), static_cast<float>(cells.Y - 1 - rowFromTop)};
    Layout::Place(child, axis, Along(lowerLeft + step * cell, axis), Along(_cellSize, axis));
    ++index;
  });
}

}  // namespace Engine
