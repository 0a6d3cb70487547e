#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Log/Log.h"

// Keeps the interface clear of notches, rounded corners and gesture bars:
//
//   "SafeAreaAdjuster": [["TopArea", "Plus", "TopAnchor"], ["BottomArea", "Plus", "BottomAnchor"]]
namespace DataBinding {

using Engine::Ref;

enum class ScreenOrientation { Portrait, Landscape };

// Stands in for what the named models of phones report, in pixels.
struct SafeAreaDevice : Engine::DataAsset {
  std::vector<std::string> ModelNames;
  ScreenOrientation Orientation = ScreenOrientation::Portrait;
  int Width = 0, Height = 0;
  int UnsafeAreaTop = 0, UnsafeAreaBottom = 0, UnsafeAreaLeft = 0, UnsafeAreaRight = 0;
  std::vector<Engine::Vector4> Cutouts;  // left, bottom, width and height

  Engine::Rect GetSafeArea() const;
  static void DeclareFields(Framework::Fields<SafeAreaDevice> fields);
};

// The unsafe strip of a side, and the part of it that cutouts reach.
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

// Measures the screen. The values are there without a component; one watches for changes, and knows the devices.
class SafeAreaUtility : public Engine::Component {
 public:
  std::vector<Ref<SafeAreaDevice>> DeviceOverrides;

  // In pixels.
  static int UnsafeSize(UnsafeArea area);
  // Measures anew, and tells of it.
  static void ResetSafeArea();
  static Engine::Signal<>& OnSafeAreaChanged();
  // Where no record fits the device as it is held, the one chosen before stays.
  void ResetDeviceOverride();

  void OnCreated() override;
  void Update() override;
  static constexpr Framework::Members<&SafeAreaUtility::DeviceOverrides> DeclareFields{};
};

class SafeAreaAdjuster : public Engine::InterfaceComponent {
 public:
  enum class Action { Plus, Minus };
  // What is added to an anchor pulls that edge inwards.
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
  bool ExactMode = true;  // pixels become units of the canvas

  void OnEnabled() override;
  void OnDisabled() override;
  void Update() override;
  static constexpr Framework::Members<&SafeAreaAdjuster::Adjustments, &SafeAreaAdjuster::ExactMode> DeclareFields{};

 private:
  void Adjust();
  void Restore();
  Engine::Vector2 CanvasSize() const;

  std::optional<Engine::Anchoring> _backup;
  Engine::Vector2 _lastCanvasSize;
  Framework::Subscription _changes;
};

}  // namespace DataBinding
