#include "Orvane.DataBinding/SafeArea/SafeArea.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "Engine/Application/Device.h"
#include "Engine/Application/Screen.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Objects/World.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace DataBinding {
namespace {

using Engine::Screen;

const Engine::Register<SafeAreaDevice, SafeAreaUtility, SafeAreaAdjuster> classes;

struct Measured {
  Ref<SafeAreaUtility> Watcher;
  Ref<SafeAreaDevice> Device;
  Engine::IntVector2 Size;
  Screen::Margins Reported{};
  std::array<int, 8> Sizes{};

  bool IsCurrent() const { return Size == Screen::Size && Reported == Screen::Unsafe; }
} measured;

void Measure() {
  measured.Size = Screen::Size;
  measured.Reported = Screen::Unsafe;
  const Engine::Vector2 screen = Screen::Extent();
  const auto& [left, bottom, right, top] = Screen::Unsafe;
  const SafeAreaDevice* device = measured.Device.Get();
  const Engine::Rect safe =
      device ? device->GetSafeArea() : Engine::Rect{{left, bottom}, screen - Engine::Vector2{right, top}};

  measured.Sizes = {};
  const auto reach = [](UnsafeArea area, float pixels) {
    int& size = measured.Sizes[static_cast<std::size_t>(area)];
    size = std::max(size, Framework::ToInteger<int>(std::nearbyint(pixels)));
  };
  using enum UnsafeArea;
  reach(TopArea, screen.Y - safe.Max.Y);
  reach(BottomArea, safe.Min.Y);
  reach(LeftArea, safe.Min.X);
  reach(RightArea, screen.X - safe.Max.X);
  if (!device) return;
  for (const auto& [x, y, width, height] : device->Cutouts) {
    if (y >= safe.Max.Y) reach(TightTopArea, screen.Y - y);
    if (y + height <= safe.Min.Y) reach(TightBottomArea, y + height);
    if (x >= safe.Max.X) reach(TightRightArea, screen.X - x);
    if (x + width <= safe.Min.X) reach(TightLeftArea, x + width);
  }
}

}  // namespace

Engine::Rect SafeAreaDevice::GetSafeArea() const {
  const auto point = [](int x, int y) { return Engine::Vector2{static_cast<float>(x), static_cast<float>(y)}; };
  return {point(UnsafeAreaLeft, UnsafeAreaBottom), point(Width - UnsafeAreaRight, Height - UnsafeAreaTop)};
}

void SafeAreaDevice::DeclareFields(Framework::Fields<SafeAreaDevice> fields) {
  using Self = SafeAreaDevice;
  Framework::Members<&Self::ModelNames, &Self::Orientation, &Self::Width, &Self::Height, &Self::UnsafeAreaTop,
                     &Self::UnsafeAreaBottom, &Self::UnsafeAreaLeft, &Self::UnsafeAreaRight, &Self::Cutouts>()(fields);
}

int SafeAreaUtility::UnsafeSize(UnsafeArea area) {
  // With a watcher the change has to be left for it to notice.
  if (!measured.Watcher) Measure();
  return measured.Sizes.at(static_cast<std::size_t>(area));
}

void SafeAreaUtility::ResetSafeArea() {
  Measure();
  OnSafeAreaChanged().Raise();
}

Engine::Signal<>& SafeAreaUtility::OnSafeAreaChanged() {
  static Engine::Signal<> changed;
  return changed;
}

void SafeAreaUtility::ResetDeviceOverride() {
  const auto held = Screen::IsUpright() ? ScreenOrientation::Portrait : ScreenOrientation::Landscape;
  const auto found = std::ranges::find_if(DeviceOverrides, [&](const Ref<SafeAreaDevice>& device) {
    return device && device->Orientation == held &&
           std::ranges::count(device->ModelNames, Engine::DeviceInfo::Current().Model) > 0;
  });
  if (found != DeviceOverrides.end()) measured.Device = *found;
  ResetSafeArea();
}

void SafeAreaUtility::OnCreated() {
  if (measured.Watcher) return Destroy(*this);
  measured.Watcher = this;
  ResetDeviceOverride();
}

void SafeAreaUtility::Update() {
  if (!measured.IsCurrent()) ResetDeviceOverride();
}

void SafeAreaAdjuster::OnEnabled() {
  _changes = SafeAreaUtility::OnSafeAreaChanged().Listen(Framework::On<&SafeAreaAdjuster::Adjust>(this));
  Adjust();
}

void SafeAreaAdjuster::OnDisabled() {
  _changes = {};
  Restore();
}

void SafeAreaAdjuster::Update() {
  if (ExactMode && CanvasSize() != _lastCanvasSize) Adjust();
}

Engine::Vector2 SafeAreaAdjuster::CanvasSize() const {
  Engine::Canvas* canvas = Engine::Canvas::Nearest(Owner());
  return canvas ? canvas->Root().Rectangle().Area().Size() : Engine::Vector2();
}

void SafeAreaAdjuster::Restore() {
  if (_backup) Rectangle().SetPlace(*std::exchange(_backup, std::nullopt));
}

void SafeAreaAdjuster::Adjust() {
  Restore();
  Engine::Rectangle& rectangle = Rectangle();
  _backup = rectangle.Place();
  _lastCanvasSize = CanvasSize();
  for (const auto& [area, action, target, active] : Adjustments) {
    if (!active) continue;
    const int axis = static_cast<int>(area) % 4 < 2 ? 1 : 0;
    const float units = Engine::Along(_lastCanvasSize, axis), pixels = Engine::Along(Screen::Extent(), axis);
    const float scale = ExactMode && units > 0 && pixels > 0 ? units / pixels : 1;
    const float value =
        static_cast<float>(SafeAreaUtility::UnsafeSize(area)) * (action == Action::Minus ? -scale : scale);
    const Engine::Vector2 x{value, 0}, y{0, value};
    switch (target) {
      case Target::PositionX:
      case Target::PositionY:
        rectangle.SetPosition(rectangle.Position() + (target == Target::PositionX ? x : y));
        break;
      case Target::Width:
      case Target::Height:
        rectangle.SetSize(rectangle.Size() + (target == Target::Width ? x : y));
        break;
      case Target::TopAnchor:
      case Target::RightAnchor:
        rectangle.SetOffsetMax(rectangle.OffsetMax() - (target == Target::RightAnchor ? x : y));
        break;
      case Target::BottomAnchor:
      case Target::LeftAnchor:
        rectangle.SetOffsetMin(rectangle.OffsetMin() + (target == Target::LeftAnchor ? x : y));
        break;
    }
  }
}

}  // namespace DataBinding
