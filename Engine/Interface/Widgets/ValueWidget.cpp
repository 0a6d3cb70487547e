#include "Engine/Interface/ValueWidget.h"

#include <fmt/format.h>

#include <functional>

#include "Engine/Application/Screen.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Layout.h"
#include "Engine/Interface/Text.h"
#include "Engine/Objects/World.h"

namespace Engine {
namespace {

const Register<Slider, Toggle, Dropdown> classes;

// An option in the open list of a dropdown. Another button of this class lies behind the list, as large as the screen.
// It closes the list when the player taps beside it.
struct DropdownChoice : Button {
  std::function<void()> Choose;

  void OnPointerClick(PointerEvent&) override { Choose(); }
};

}  // namespace

void Slider::DeclareFields(Framework::Fields<Slider> fields) {
  fields("Value", &Slider::_value);
  fields("Min", &Slider::_min);
  fields("Max", &Slider::_max);
  fields("WholeNumbers", &Slider::_wholeNumbers);
  fields("Fill", &Slider::_fill);
  fields("Handle", &Slider::_handle);
  Selectable::DeclareFields(fields);
}

float Slider::Limit(float value) const {
  if (_wholeNumbers) value = std::round(value);
  return value > _min ? std::min(value, _max) : _min;
}

void Slider::Show() {
  const float share = NormalizedValue();
  if (_fill) {
    auto& fill = Engine::Rectangle::Of(*_fill);
    fill.SetAnchorMax({share, fill.AnchorMax().Y});
  }
  if (_handle) {
    auto& handle = Engine::Rectangle::Of(*_handle);
    handle.SetAnchorMin({share, handle.AnchorMin().Y});
    handle.SetAnchorMax({share, handle.AnchorMax().Y});
  }
}

void Slider::OnPointerDown(PointerEvent& event) {
  Selectable::OnPointerDown(event);
  OnDrag(event);  // the handle jumps to the finger
}

void Slider::OnDrag(PointerEvent& event) {
  if (!CanBeUsed()) return;

  // The handle moves inside its parent, which may be shorter than the slider itself. Without a handle, the whole slider
  // is the bar.
  Object* const holder = _handle ? _handle->Parent() : nullptr;
  const Engine::Rectangle& bar = holder ? Engine::Rectangle::Of(*holder) : Rectangle();
  const Rect& area = bar.Area();
  if (!(area.Width() > 0)) return;
  const float share = (bar.ScreenToLocal(event.Position).X - area.Min.X) / area.Width();
  SetValue(Lerp(_min, _max, share));
}

void Toggle::DeclareFields(Framework::Fields<Toggle> fields) {
  fields("Value", &Toggle::_value);
  fields("On", &Toggle::_on);
  fields("Off", &Toggle::_off);
  Selectable::DeclareFields(fields);
}

void Toggle::Show() {
  if (_on) _on->SetActive(_value);
  if (_off) _off->SetActive(!_value);
}

void Toggle::OnPointerClick(PointerEvent&) {
  if (CanBeUsed()) SetValue(!_value);
}

void Dropdown::DeclareFields(Framework::Fields<Dropdown> fields) {
  fields("Options", &Dropdown::_options);
  fields("Value", &Dropdown::_value);
  fields("Label", &Dropdown::_label);
  Selectable::DeclareFields(fields);
}

// Without any options, the value stays as it is, because the options may be set later.
int Dropdown::Limit(int value) const {
  if (!_options.empty()) value = std::min(value, static_cast<int>(_options.size()) - 1);
  return std::max(value, 0);
}

void Dropdown::Show() {
  if (_label) _label->SetText(_options.empty() ? "" : _options[static_cast<std::size_t>(Limit(_value))]);
}

void Dropdown::OnPointerClick(PointerEvent&) {
  if (CanBeUsed() && !_list) Open();
}

void Dropdown::OnDisabled() {
  ValueWidget::OnDisabled();
  Close();
}

void Dropdown::Open() {
  constexpr int onTop = 20000;
  Object& list = Owner().AddChild("Options");
  _list = list;
  auto& canvas = list.Add<Canvas>();
  canvas.OverrideSorting = true;
  canvas.SortingOrder = onTop;
  list.Add<LayoutElement>().SetWishes({.IgnoreLayout = true});

  // A tap beside the list closes it. For this, an invisible button lies behind the list, so large that it covers the
  // whole screen.
  Object& around = list.AddChild("Around");
  Engine::Rectangle::Of(around).SetPlace("100000x100000");
  around.Add<DropdownChoice>().Choose = [this] { Close(); };

  const bool opensUpwards = Rectangle().ScreenArea().Center().Y < Screen::Extent().Y / 2;
  for (std::size_t i = 0; i < _options.size(); ++i) {
    const float rowsUp = opensUpwards ? static_cast<float>(_options.size() - i) : -static_cast<float>(i + 1);
    AddOption(list, i, rowsUp * Rectangle().Area().Height());
  }
}

// `height` is how far the option lies above the dropdown, whose look it has.
void Dropdown::AddOption(Object& list, std::size_t number, float height) {
  Object& row = list.AddChild(fmt::format("Option_{}", number));
  Engine::Rectangle::Of(row).SetPosition({0, height});
  row.Add<DropdownChoice>().Choose = [this, number] {
    Close();
    SetValue(static_cast<int>(number));
  };
  if (const Image* const look = Owner().Find<Image>()) {
    auto& image = row.Add<Image>();
    image.SetSprite(look->Sprite());
    image.SetColor(look->Color());
  }
  if (_label) row.AddChild(_label->Owner().Clone()).Find<Text>()->SetText(_options[number]);
}

void Dropdown::Close() {
  if (_list) Destroy(*_list);
}

}  // namespace Engine
