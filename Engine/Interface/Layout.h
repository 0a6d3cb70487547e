#pragma once

#include "Engine/Interface/Rectangle.h"

// A layout group arranges the active children of its object:
//
//   "VerticalLayout": 32                                                        a column with gaps of 32
//   "HorizontalLayout": { "Spacing": 16, "Padding": [32, 0], "Align": "Left" }  a row
//   "GridLayout": { "CellSize": [200, 260], "Spacing": [16, 16] }
//
// A child whose rectangle has a size keeps that size. A child that is stretched ("*" in its rectangle, or no rectangle
// at all) is as wide as the column, or as high as the row. In the other direction, it is as long as its text or its own
// layout group needs. A child with neither, such as an image, gets a share of the room that is left. A LayoutElement on
// the child can ask for other sizes.
//
// A SizeFitter works the other way round: with "SizeFitter": "Height", an object becomes as high as its content.
//
// After a change, all groups that depend on it are arranged again once a frame, after all updates. Call RebuildNow if
// you need the result earlier. While a group is disabled, its children stay where they are, and can be moved.
namespace Engine {

// How wide or how high an object wants to be. A group gives each child at least `Min`, and `Preferred` if there is
// enough room. What is left then goes to the children with a `Flexible` value: one with 2 gets twice as much as one
// with 1.
struct SizeWish {
  float Min = 0, Preferred = 0, Flexible = 0;
  bool FillsAcross = false;  // in a row, it is as high as the row; in a column, as wide
};

class Layout {
 public:
  // Arranges everything below the rectangle at once, instead of at the end of the frame.
  static void RebuildNow(Rectangle& rectangle);
  // Call this after a change that matters to a layout, for example if a text has got longer. All groups that depend on
  // the size of this rectangle are arranged again before the frame is drawn.
  static void MarkDirty(Rectangle& rectangle);
  static void RebuildDirty();
  static bool IsRebuilding();

  // Layout groups use these two functions. WishOf returns how wide (axis 0) or how high (axis 1) a child wants to be.
  // Place gives the child a size, and moves its left or lower edge to `start`, in the parent's space.
  static SizeWish WishOf(Rectangle& child, int axis);
  static void Place(Rectangle& child, int axis, float start, float size);

 private:
  static SizeWish ContentOf(Rectangle& rectangle, int axis);
  static void Arrange(Rectangle& rectangle, int axis);
};

// The sizes that a LayoutElement asks for. Where a value is negative, the rectangle and its content decide.
struct SizeWishes {
  float MinWidth = -1, MinHeight = -1;
  float PreferredWidth = -1, PreferredHeight = -1;
  float FlexibleWidth = -1, FlexibleHeight = -1;
  bool IgnoreLayout = false;  // the parent's group leaves the object where it is

  static void DeclareFields(Framework::Fields<SizeWishes> fields);
};

// Tells the layout group in which its object lies how large the object wants to be. Change the sizes by SetWishes, so
// that the group is arranged again.
class LayoutElement : public InterfaceComponent, public SizeWishes {
 public:
  const SizeWishes& Wishes() const { return *this; }
  void SetWishes(const SizeWishes& wishes);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnAnimated() override;
  static void DeclareFields(Framework::Fields<LayoutElement> fields);
};

enum class Fit { Height, Width, Both };

// Makes its object as large as its content: its text, or the children that its layout group arranges.
class SizeFitter : public InterfaceComponent {
 public:
  Engine::Fit Fit = Fit::Height;

  bool Fits(int axis) const { return Fit != (axis == 0 ? Fit::Height : Fit::Width); }

  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<SizeFitter> fields);
};

// The base of rows, columns and grids, which arrange the children of their object.
class LayoutGroup : public InterfaceComponent {
 public:
  const Sides& Padding() const { return _padding; }
  Alignment Align() const { return _align; }
  void SetAlign(Alignment align);

  // Measure returns how much room the group needs, and Arrange places its children. Axis 0 is the width, and axis 1 the
  // height. All widths of an interface are decided before the first height, because the height of a text depends on its
  // width.
  virtual SizeWish Measure(int axis) = 0;
  virtual void Arrange(int axis) = 0;
  // Returns false if the group doesn't care how large its children want to be. In a grid, all cells have the same size.
  virtual bool AsksChildren() const { return true; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnAnimated() override;
  static void DeclareFields(Framework::Fields<LayoutGroup> fields);

 protected:
  // Calls the function for each active child that doesn't ignore the layout.
  void ForChildren(Framework::FunctionRef<void(Engine::Rectangle&)> call) const;
  float PaddingAlong(int axis) const;

  Sides _padding;
  Alignment _align = Alignment::Center;
};

// The base of HorizontalLayout (a row) and VerticalLayout (a column).
class LinearLayout : public LayoutGroup {
 public:
  float Spacing() const { return _spacing; }

  SizeWish Measure(int axis) override;
  void Arrange(int axis) override;
  static void DeclareFields(Framework::Fields<LinearLayout> fields);

 protected:
  explicit LinearLayout(int axis) : _axis(axis) {}

 private:
  void ArrangeAlong(int axis);
  void ArrangeAcross(int axis);

  int _axis;  // 0 for a row, 1 for a column
  float _spacing = 0;
};

struct HorizontalLayout : LinearLayout {
  HorizontalLayout() : LinearLayout(0) {}
};
struct VerticalLayout : LinearLayout {
  VerticalLayout() : LinearLayout(1) {}
};

// Puts its children into cells of the same size, row after row. Each row has `Columns` cells, or as many as fit if that
// is 0.
class GridLayout : public LayoutGroup {
 public:
  void SetCellSize(Vector2 size);

  SizeWish Measure(int axis) override;
  void Arrange(int axis) override;
  bool AsksChildren() const override { return false; }
  static void DeclareFields(Framework::Fields<GridLayout> fields);

 private:
  IntVector2 Cells(bool hasWidth) const;

  Vector2 _cellSize{100, 100}, _spacing;
  int _columns = 0;
};

}  // namespace Engine
