#pragma once

#include "Engine/Interface/Rectangle.h"

// Groups place their active children; changes take effect at the interface point of the frame, or by RebuildNow.
//
//   "VerticalLayout": 32        "HorizontalLayout": { "Spacing": 16, "Padding": [32, 0], "Align": "Left" }
//   "GridLayout": { "CellSize": [200, 260], "Spacing": [16, 16] }        "SizeFitter": "Height"
//
// A child whose rectangle has a size keeps it. Where it is stretched ("*", or no rectangle at all), it fills the group
// across, and along the group takes what its text or its own group needs; with neither, a share of the room that is
// left. A LayoutElement overrules all that. While a group is switched off, its children stay and can be moved.
namespace Engine {

struct SizeWish {
  float Min = 0, Preferred = 0, Flexible = 0;
  bool FillsAcross = false;
};

class Layout {
 public:
  // Everything below the rectangle has its final size and place when this returns.
  static void RebuildNow(Rectangle& rectangle);
  // Something has changed that a group at or above the rectangle may depend on.
  static void MarkDirty(Rectangle& rectangle);
  static void RebuildDirty();
  static bool IsRebuilding();

  // For groups: what a child asks for, and what it gets. The start is its left or lower edge in the parent's area.
  static SizeWish WishOf(Rectangle& child, int axis);
  static void Place(Rectangle& child, int axis, float start, float size);

 private:
  static SizeWish ContentOf(Rectangle& rectangle, int axis);
  static void Arrange(Rectangle& rectangle, int axis);
};

// What is negative is left to the rectangle and its content.
struct SizeWishes {
  float MinWidth = -1, MinHeight = -1;
  float PreferredWidth = -1, PreferredHeight = -1;
  float FlexibleWidth = -1, FlexibleHeight = -1;
  bool IgnoreLayout = false;

  static void DeclareFields(Framework::Fields<SizeWishes> fields);
};

// Code changes its wishes through SetWishes, which tells the layout.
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

// Gives its rectangle the size that its text or group needs.
class SizeFitter : public InterfaceComponent {
 public:
  Engine::Fit Fit = Fit::Height;

  bool Fits(int axis) const { return Fit != (axis == 0 ? Fit::Height : Fit::Width); }

  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<SizeFitter> fields);
};

class LayoutGroup : public InterfaceComponent {
 public:
  const Sides& Padding() const { return _padding; }
  Alignment Align() const { return _align; }
  void SetAlign(Alignment align);

  // Widths are settled before heights are asked for.
  virtual SizeWish Measure(int axis) = 0;
  virtual void Arrange(int axis) = 0;
  // Whether what its children wish for matters to it.
  virtual bool AsksChildren() const { return true; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnAnimated() override;
  static void DeclareFields(Framework::Fields<LayoutGroup> fields);

 protected:
  // Calls for each child that takes part.
  void ForChildren(Framework::FunctionRef<void(Engine::Rectangle&)> call) const;
  float PaddingAlong(int axis) const;

  Sides _padding;
  Alignment _align = Alignment::Center;
};

// A row or a column.
class LinearLayout : public LayoutGroup {
 public:
  float Spacing() const { return _spacing; }

  SizeWish Measure(int axis) override;
  void Arrange(int axis) override;
  static void DeclareFields(Framework::Fields<LinearLayout> fields);

 protected:
  explicit LinearLayout(int axis) : _axis(axis) {}

 private:
  int _axis;
  float _spacing = 0;
};

struct HorizontalLayout : LinearLayout {
  HorizontalLayout() : LinearLayout(0) {}
};
struct VerticalLayout : LinearLayout {
  VerticalLayout() : LinearLayout(1) {}
};

// Cells of one size, row after row: so many columns, or as many as fit.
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
