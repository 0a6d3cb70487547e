/*
 * Does the work of behaviours that doesn't depend on the member's type, and helps WidgetOf to find
 * a widget or to fail.
 */
#include "Orvane.DataBinding/Binding/Behaviours.h"

#include "Engine/Interface/Rectangle.h"
#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace DataBinding {

void BindingBehaviour::Disconnect() {
  // Connected() gives null from here on, so NotifyObservers does nothing.
  _member = {};
  // Ends the calls of OnNext. A CallbackBehaviour's Connect doesn't set this.
  _follows = {};
}

void BindingBehaviour::DeclareFields(Framework::Fields<BindingBehaviour> fields) {
  fields("Member", &BindingBehaviour::Member);
  fields("IsUsual", &BindingBehaviour::IsUsual);  // is copied when somebody copies a view that is joined to a model
}

Engine::Rectangle& RectangleOf(Engine::Object& object) {
  return Engine::Rectangle::Of(object);
}

void ThrowWithoutWidget(const Engine::Entity& behaviour, const std::type_info& widget) {
  throw Framework::InvalidOperationError(ToText(behaviour) + " has no " + Framework::TypeName(widget) + ".");
}

}  // namespace DataBinding
