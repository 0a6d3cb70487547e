/*
 * Shows a counter's icon in an Image and changes it with the counter's id. The behaviour hands a
 * bound id to the CounterImage on the widget's object, which it adds if there is none.
 */
#include "Zendrik.Scripts/Interface/ValueViews/CounterIcons.h"

#include "Engine/Interface/Image.h"
#include "Orvane.DataBinding/Binding/Behaviours.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"

namespace Zendrik::Game {
namespace {

struct CounterIDToImageSpriteViewBehaviour : DataBinding::WidgetBehaviour<std::string, Engine::Image> {
  void UpdateValue(const std::string& counterId) override {
    Engine::Object& icon = Widget().Owner();
    auto* image = icon.Find<CounterImage>();
    if (!image) image = &icon.Add<CounterImage>();
    image->SetCounterId(counterId);
  }
};

const Engine::Register<CounterImage, CounterIDToImageSpriteViewBehaviour> classes;

}  // namespace

void CounterImage::DeclareFields(Framework::Fields<CounterImage> fields) {
  Members<&CounterImage::_counterId, &CounterImage::_icon>()(fields);
}

void CounterImage::OnCreated() {
  if (!_icon) _icon = Owner().Find<Engine::Image>();
  // The id may come from the JSON file, without a call of SetCounterId.
  Forget(LoadIcon());
}

void CounterImage::SetCounterId(std::string counterId) {
  if (counterId == _counterId) return;
  _counterId = std::move(counterId);
  Forget(LoadIcon());
}

Framework::Awaiter<> CounterImage::LoadIcon() {
  if (!_icon || _counterId.empty()) co_return;

  // If SetCounterId is called during the load, this icon is the wrong one.
  const std::string counterId = _counterId;
  const Ref<Engine::Sprite> sprite = co_await LoadCounterIcon(counterId);
  // Loads can end in another order than they began: if "energy" arrives after a change to
  // "supply", the ids differ and the sprite is dropped.
  const bool isStillWanted = !IsDestroyed() && _icon && counterId == _counterId;
  if (isStillWanted) _icon->SetSprite(sprite);
}

}  // namespace Zendrik::Game
