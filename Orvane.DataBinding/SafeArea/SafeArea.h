#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Log/Log.h"

// Keeps the interface away from the parts of a phone's screen that are unsafe: those under a notch, a rounded corner or
// the bar for gestures. Here, a panel's upper and lower edges are moved inwards by the height of these areas:
//
//   "SafeAreaAdjuster": [["TopArea", "Plus", "TopAnchor"], ["BottomArea", "Plus", "BottomAnchor"]]
namespace DataBinding {

using Engine::Ref;

enum class ScreenOrientation { Portrait, Landscape };

// The unsafe areas of certain models of phones, in pixels. They replace what these phones report themselves.
struct SafeAreaDevice : Engine::DataAsset {
  std::vector<std::string> ModelNames;
  ScreenOrientation Orientation = ScreenOrientation::Portrait;
  int Width = 0, Height = 0;
  int UnsafeAreaTop = 0, UnsafeAreaBottom = 0, UnsafeAreaLeft = 0, UnsafeAreaRight = 0;
  std::vector<Engine::Vector4> Cutouts;  // the notches: each has its left edge, its bottom edge, width and height

  Engine::Rect GetSafeArea() const;
  static void DeclareFields(Framework::Fields<SafeAreaDevice> fields);
};

// Each side of the screen has two unsafe areas. At the top, TopArea is the whole strip where something may hide the
// interface, such as a notch or a rounded corner. TightTopArea is only as high as the notches need. It is 0 pixels high
// if no JSON file says where they are.
enum class UnsafeArea {
  TopArea,
  BottomArea,
  LeftArea,
  RightArea,
  TightTopArea,
  TightBottomArea,
  TightLeftArea,
  TightRightArea
};

// If an object has this component, the areas are measured again when the screen is turned or changes its size.
class SafeAreaUtility : public Engine::Component {
 public:
  std::vector<Ref<SafeAreaDevice>> DeviceOverrides;

  // The height of an area at the top or bottom, or the width of one at the left or right, in pixels.
  static int UnsafeSize(UnsafeArea area);
  // Measures the areas again, and then raises OnSafeAreaChanged.
  static void ResetSafeArea();
  static Engine::Signal<>& OnSafeAreaChanged();
  // If DeviceOverrides describes this model of phone, as it is held now, this replaces what the phone reports.
  void ResetDeviceOverride();

  void OnCreated() override;
  void Update() override;
  static constexpr Framework::Members<&SafeAreaUtility::DeviceOverrides> DeclareFields{};
};

// Keeps its rectangle away from the unsafe areas of the screen.
class SafeAreaAdjuster : public Engine::InterfaceComponent {
 public:
  enum class Action { Plus, Minus };
  // An adjustment adds the size of an unsafe area to one of these values, or subtracts it. The last four are the
  // rectangle's edges: Plus moves them inwards.
  enum class Target { PositionX, PositionY, Width, Height, TopAnchor, RightAnchor, BottomAnchor, LeftAnchor };

  struct SafeAreaAdjustment {
    UnsafeArea Area = UnsafeArea::TopArea;
    SafeAreaAdjuster::Action Action = Action::Plus;
    SafeAreaAdjuster::Target Target = Target::Height;
    bool Active = true;

    using Self = SafeAreaAdjustment;
    static constexpr Framework::Members<&Self::Area, &Self::Action, &Self::Target, &Self::Active> DeclareFields{};
  };

  std::vector<SafeAreaAdjustment> Adjustments;
  bool ExactMode = true;  // converts pixels into units of the canvas; otherwise, a pixel counts as one unit

  void OnEnabled() override;
  void OnDisabled() override;
  void Update() override;
  static constexpr Framework::Members<&SafeAreaAdjuster::Adjustments, &SafeAreaAdjuster::ExactMode> DeclareFields{};

 private:
  void Adjust();
  void Restore();
  float UnitsPerPixel(UnsafeArea area) const;
  void AddTo(Target target, float value);
  Engine::Vector2 CanvasSize() const;

  std::optional<Engine::Anchoring> _backup;  // where the rectangle was before it was adjusted
  Engine::Vector2 _lastCanvasSize;
  Framework::Subscription _changes;
};

}  // namespace DataBinding
