/*
 * Ties the things a screen listens to to one owner. A function goes through Hold to Adopt, which
 * stores it in _calls, while Keep stores the subscription that calls it. The Follow overloads here
 * only pick the setter of a component and pass it to the template in the header, which shows the
 * current value first.
 */
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Text/Localization.h"

namespace Zendrik::Game {

Bindings::Bindings() = default;
Bindings::~Bindings() = default;

void Bindings::Keep(Subscription subscription) {
  _subscriptions.push_back(std::move(subscription));
}

// By `Self`, a function that is just running keeps itself alive if ClearBindings is called.
void Bindings::Adopt(Held* held) {
  // _calls is the lasting owner. Self is weak, so a function doesn't keep itself alive once it has
  // returned.
  const std::shared_ptr<Held>& owner = _calls.emplace_back(held);
  held->Self = owner;
}

void Bindings::OnClick(const Ref<Engine::Button>& button, std::function<void()> call) {
  Listen(button->Clicked, std::move(call));
}

void Bindings::Follow(const Tools::Property<std::string>& text, const Ref<Engine::Text>& label) {
  Follow(text, [label](const std::string& value) { label->SetText(value); });
}

std::function<void()> Bindings::Write(const Ref<Engine::Text>& label, std::function<std::string()> getText) {
  const std::function<void()> write = [label, getText = std::move(getText)] { label->SetText(getText()); };
  // Without this call, the label would keep its old text until the first change.
  write();
  Listen(Engine::Localization::LanguageChanged(), write);
  return write;
}

void Bindings::Follow(const Tools::Property<bool>& isActive, const Ref<Engine::Object>& object) {
  Follow(isActive, [object](bool value) { object->SetActive(value); });
}

void Bindings::Follow(const Tools::Property<float>& fill, const Ref<Engine::Image>& image) {
  Follow(fill, [image](float value) { image->SetFillAmount(value); });
}

void Bindings::Follow(const Tools::Property<Ref<Engine::Sprite>>& sprite, const Ref<Engine::Image>& image) {
  Follow(sprite, [image](const Ref<Engine::Sprite>& value) { image->SetSprite(value); });
}

void Bindings::ClearBindings() {
  // Subscriptions end first, because their handlers refer to the functions in _calls.
  _subscriptions.clear();
  _calls.clear();
  _bound.Stop();
}

}  // namespace Zendrik::Game
