#pragma once

#include "Orvane.DataBinding/Binding/Behaviours.h"

// UIBindingBrain joins properties and commands to the view without knowing their C++ types. For each type, such as a
// property with a text, there is a MemberType: a struct of functions that do this work. UIBindingBrain finds it in the
// list of the model's fields (Orvane.Framework/Fields/).
namespace DataBinding {

struct MemberType : Engine::WrittenType {
  // Gives a property the value that it had when the model was made. Does nothing for a command.
  void (*Reset)(void* member);
  // Joins the member to a behaviour (Behaviours.h). Returns false if the behaviour is for another type of member.
  bool (*Connect)(void* member, BindingBehaviour& behaviour, const Engine::Entity& model);
  // Looks on the object for a widget that fits the member, and returns false if there is none. For most types of
  // members, adds a behaviour for this widget. The caller gets it in `added`, and has to connect it.
  bool (*Adopt)(void* member, Engine::Object& object, BindingBehaviour*& added);

  // Returns null if the field is a constant, and not a property or command.
  static const MemberType* From(const Framework::FieldType& type);

  // Properties and commands are left out when a model is copied, and a JSON file can't set them.
  static void CopyNothing(void* to, const void* from);
  static bool ReadNothing(const nlohmann::ordered_json& json, void* member);
  static constexpr Engine::WrittenType Unstored(std::size_t size) {
    return {{{Framework::FieldKind::Custom, size, &CopyNothing}, false}, &ReadNothing, "no value here"};
  }
};

// Adds the behaviour that joins a member of this type to the object's widget: a StringToTextViewBehaviour joins a
// string to an Engine::Text. Returns null if the object has no widget that fits.
BindingBehaviour* AddUsualBehaviour(const std::type_info& member, Engine::Object& object);

// These functions join a member of the model to the object that has the member's name, such as Price to "Price":
// - The first one is for most members. It adds a behaviour to the object.
// - The second one is for a Ref<T>, which then refers to the T on the object.
// - The third one is for a list of Ref<T>, which then refer to the T on each of the object's children.
template <class Member>
bool Adopt(Member&, Engine::Object& object, BindingBehaviour*& added) {
  added = AddUsualBehaviour(typeid(Member), object);
  return added != nullptr;
}
template <class T>
  requires(!std::is_same_v<T, Engine::Sprite> && !std::is_same_v<T, Engine::Texture>)
bool Adopt(ReferenceProperty<T>& property, Engine::Object& object, BindingBehaviour*&) {
  T* const part = PartOf<T>(object);
  if (part && property.IsEmpty()) property.SetValue(part);
  return part != nullptr;
}
template <class T>
bool Adopt(ReferencesProperty<T>& property, Engine::Object& object, BindingBehaviour*&) {
  std::vector<Ref<T>> parts;
  for (const auto& child : object.Children()) {
    if (T* const part = PartOf<T>(*child)) parts.emplace_back(part);
  }
  if (parts.empty()) return false;
  if (property.IsEmpty()) property.SetValue(std::move(parts));
  return true;
}

// `Behaviour` is the base of all behaviours for such a member: CallbackBehaviour<int> for a CommandAsset<int>.
template <class Member, class Behaviour>
struct MemberTypeOf {
  static constexpr MemberType Type{MemberType::Unstored(sizeof(Member)),
                                   []([[maybe_unused]] void* member) {
                                     if constexpr (requires { &Member::Reset; }) static_cast<Member*>(member)->Reset();
                                   },
                                   [](void* member, BindingBehaviour& behaviour, const Engine::Entity& model) {
                                     auto* const fitting = dynamic_cast<Behaviour*>(&behaviour);
                                     if (fitting) fitting->Connect(*static_cast<Member*>(member), model);
                                     return fitting != nullptr;
                                   },
                                   [](void* member, Engine::Object& object, BindingBehaviour*& added) {
                                     return DataBinding::Adopt(*static_cast<Member*>(member), object, added);
                                   }};
};

}  // namespace DataBinding

namespace Framework {

template <class T>
struct FieldTypeOf<DataBinding::ReactivePropertyAsset<T>>
    : DataBinding::MemberTypeOf<DataBinding::ReactivePropertyAsset<T>, DataBinding::ViewBehaviour<T>> {};
template <class... T>
struct FieldTypeOf<DataBinding::CommandAsset<T...>>
    : DataBinding::MemberTypeOf<DataBinding::CommandAsset<T...>, DataBinding::CallbackBehaviour<T...>> {};

}  // namespace Framework
