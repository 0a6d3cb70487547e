/*
 * Gives interface tests a canvas built from JSON and a pointer to act on it. Show writes the
 * children into a content file, starts a new application from it and steps once, so areas are
 * ready to read. Each pointer action ends with a step too, which lets the interface react before
 * the next check.
 */
#pragma once

#include <fmt/format.h>

#include "Engine/Application/Screen.h"
#include "Engine/Content/References.h"
#include "Engine/Input/Input.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Tests/ContentTest.h"

namespace Engine {

inline void PrintTo(const Rect& rect, std::ostream* out) {
  *out << fmt::format("({}, {}) to ({}, {})", rect.Min.X, rect.Min.Y, rect.Max.X, rect.Max.Y);
}

// A canvas of 1080 by 1920 pixels with the test's own objects on it.
class InterfaceTest : public ContentTest {
 protected:
  InterfaceTest() : ContentTest(Files{{"Shown.json", "{}"}}) {}
  // The size is shared by all tests, so one that changes it must not affect the next.
  ~InterfaceTest() override { Screen::Size = Screen::DefaultSize; }

  // Other content is written before.
  void Show(std::string_view children) {
    Write("Shown.json",
          fmt::format(R"({{ "Canvas": {{}}, "GraphicRaycaster": {{}}, "children": {{ {} }} }})", children));
    // This replaces the application of an earlier Show, so objects found before are no longer
    // valid. Root is set anew right after.
    Application.emplace(ApplicationOptions{Folder / "data", Folder / "content"});
    Root = &Application->World().ActiveScene().Add(
        dynamic_cast<Object&>(*Application->Assets().LoadForGood("Shown")).Clone());
    Step();
  }
  Object& Named(std::string_view name) const { return *FindNearest({Root}, name).at(0); }
  template <class T>
  T& The(std::string_view name) const {
    return *Named(name).Find<T>();
  }
  // In whole pixels.
  Rect AreaOf(std::string_view name) const {
    // Rounding lets tests compare areas exactly.
    const Rect area = The<Rectangle>(name).ScreenArea();
    return {{std::round(area.Min.X), std::round(area.Min.Y)}, {std::round(area.Max.X), std::round(area.Max.Y)}};
  }

  void Press(Vector2 place) {
    Input::MovePointer(place);
    Input::SetPressed(true);
    Step();
  }
  void Move(Vector2 place) {
    Input::MovePointer(place);
    Step();
  }
  void Release() {
    Input::SetPressed(false);
    Step();
  }
  void Click(std::string_view name) {
    Press(AreaOf(name).Center());
    Release();
  }

  Object* Root = nullptr;
};

}  // namespace Engine
