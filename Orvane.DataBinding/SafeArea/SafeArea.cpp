#include "Orvane.DataBinding/SafeArea/SafeArea.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "Engine/Application/Device.h"
#include "Engine/Application/Screen.h"
#include "Engine/Interface/Canvas.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace DataBinding {
namespace {

using Engine::Screen;

const Engine::Register<SafeAreaDevice, SafeAreaUtility, SafeAreaAdjuster> classes;

// The sizes of the unsafe areas, and what the screen was like when Measure last measured them.
struct Measured {
  Ref<SafeAreaUtility> Watcher;  // the component that measures again when the screen changes; may be null
  Ref<SafeAreaDevice> Device;    // replaces what the device reports; may be null
  Engine::IntVector2 Size;
  Screen::Margins Reported{};
  std::array<int, 8> Sizes{};  // for each UnsafeArea, how many pixels it reaches into the screen

  bool IsCurrent() const { return Size == Screen::Size && Reported == Screen::Unsafe; }
} measured;

void Enlarge(UnsafeArea area, float pixels) {
  int& size = measured.Sizes[static_cast<std::size_t>(area)];
  size = std::max(size, Framework::ToInteger<int>(std::nearbyint(pixels)));
}

// Measures the unsafe areas at the four sides of the screen. Each side has two: the plain one is the whole strip where
// a notch or a rounded corner may hide something, and the tight one is only as high as the notches.
void Measure() {
  // By these two, IsCurrent notices later that the screen has changed.
  measured.Size = Screen::Size;
  measured.Reported = Screen::Unsafe;

  measured.Sizes = {};

  const Engine::Vector2 screen = Screen::Extent();  // the same as Size, but as floats
  const auto& [left, bottom, right, top] = Screen::Unsafe;
  const SafeAreaDevice* const device = measured.Device.Get();
  const Engine::Rect safe =
      device ? device->GetSafeArea() : Engine::Rect{{left, bottom}, screen - Engine::Vector2{right, top}};
  using enum UnsafeArea;
  Enlarge(TopArea, screen.Y - safe.Max.Y);
  Enlarge(BottomArea, safe.Min.Y);
  Enlarge(LeftArea, safe.Min.X);
  Enlarge(RightArea, screen.X - safe.Max.X);

  // Only a JSON file (`device`) says where the notches are. Without it, the tight areas stay empty.
  if (!device) return;
  for (const auto& [x, y, width, height] : device->Cutouts) {
    if (y >= safe.Max.Y) Enlarge(TightTopArea, screen.Y - y);
    if (y + height <= safe.Min.Y) Enlarge(TightBottomArea, y + height);
    if (x >= safe.Max.X) Enlarge(TightRightArea, screen.X - x);
    if (x + width <= safe.Min.X) Enlarge(TightLeftArea, x + width);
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
  // If there is a SafeAreaUtility (`Watcher`), it measures by itself after each change of the screen, and tells all
  // listeners. If this function measured before it, the Watcher wouldn't notice the change.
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
  const auto orientation = Screen::IsUpright() ? ScreenOrientation::Portrait : ScreenOrientation::Landscape;
  const std::string& model = Engine::DeviceInfo::Current().Model;
  const auto found = std::ranges::find_if(DeviceOverrides, [&](const Ref<SafeAreaDevice>& device) {
    return device && device->Orientation == orientation && std::ranges::count(device->ModelNames, model) > 0;
  });
  // This replaces what the phone reports. If nothing is found, what was found last stays. So if the screen of a phone
  // can be turned, the JSON files have to describe it for both orientations.
  if (found != DeviceOverrides.end()) measured.Device = *found;
  ResetSafeArea();
}

void SafeAreaUtility::OnCreated() {
  if (measured.Watcher) return Destroy(*this);  // one such component is enough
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

// In units of the canvas, not in pixels.
Engine::Vector2 SafeAreaAdjuster::CanvasSize() const {
  Engine::Canvas* canvas = Engine::Canvas::Nearest(Owner());
  return canvas ? canvas->Root().Rectangle().Area().Size() : Engine::Vector2();
}

void SafeAreaAdjuster::Restore() {
  if (_backup) Rectangle().SetPlace(*std::exchange(_backup, std::nullopt));
}

// Moves or resizes the rectangle, so that no notch hides what is in it.
void SafeAreaAdjuster::Adjust() {
  Restore();  // undoes the last adjustment
  _backup = Rectangle().Place();
  _lastCanvasSize = CanvasSize();
  // Each adjustment changes one value of the rectangle, its `target`: the position, the size or an edge.
  for (const auto& [area, action, target, active] : Adjustments) {
    if (!active) continue;
    const float size = static_cast<float>(SafeAreaUtility::UnsafeSize(area)) * UnitsPerPixel(area);
    AddTo(target, action == Action::Minus ? -size : size);
  }
}

// Unsafe areas are measured in pixels, and rectangles in units of the canvas. The result is 0.5 if the canvas is 540
// units wide on a screen of 1080 pixels. Without ExactMode, a pixel counts as one unit.
float SafeAreaAdjuster::UnitsPerPixel(UnsafeArea area) const {
  using enum UnsafeArea;
  const bool isHeight = area == TopArea || area == BottomArea || area == TightTopArea || area == TightBottomArea;
  const float units = isHeight ? _lastCanvasSize.Y : _lastCanvasSize.X;
  const float pixels = isHeight ? Screen::Extent().Y : Screen::Extent().X;
  const bool isKnown = units > 0 && pixels > 0;
  return ExactMode && isKnown ? units / pixels : 1;
}

// A positive value moves an edge inwards.
void SafeAreaAdjuster::AddTo(Target target, float value) {
  Engine::Rectangle& rectangle = Rectangle();
  const Engine::Vector2 x{value, 0}, y{0, value};
  switch (target) {
    case Target::PositionX:
      return rectangle.SetPosition(rectangle.Position() + x);
    case Target::PositionY:
      return rectangle.SetPosition(rectangle.Position() + y);
    case Target::Width:
      return rectangle.SetSize(rectangle.Size() + x);
    case Target::Height:
      return rectangle.SetSize(rectangle.Size() + y);
    // The upper right corner of the rectangle is OffsetMax, and the lower left one is OffsetMin.
    case Target::TopAnchor:
      return rectangle.SetOffsetMax(rectangle.OffsetMax() - y);
    case Target::RightAnchor:
      return rectangle.SetOffsetMax(rectangle.OffsetMax() - x);
    case Target::BottomAnchor:
      return rectangle.SetOffsetMin(rectangle.OffsetMin() + y);
    case Target::LeftAnchor:
      return rectangle.SetOffsetMin(rectangle.OffsetMin() + x);
  }
}

}  // namespace DataBinding
