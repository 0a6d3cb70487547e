#pragma once

#include "Orvane.DataBinding/Binding/Behaviours.h"

// What the list of a model's fields knows of its properties and commands. None of their state is stored or copied.
namespace DataBinding {

struct MemberType : Engine::WrittenType {
  void (*Reset)(void* member);
  // False when the behaviour is for another kind of member.
  bool (*Connect)(void* member, BindingBehaviour& behaviour, const Engine::Entity& model);
  // Binds it to an object of its name. False when that has nothing for it; a behaviour that was added for it is still
  // to be connected.
  bool (*Adopt)(void* member, Engine::Object& object, BindingBehaviour*& added);

  // Null for any other type.
  static const MemberType* From(const Framework::FieldType& type);

  static void CopyNothing(void* to, const void* from);
  static bool ReadNothing(const nlohmann::ordered_json& json, void* member);
  static constexpr Engine::WrittenType Unstored(std::size_t size) {
    return {{{Framework::FieldKind::Custom, size, &CopyNothing}, false}, &ReadNothing, "no value here"};
  }
};

// Adds the behaviour that a member of this type usually has with what is on the object; null when there is none.
BindingBehaviour* AddUsualBehaviour(const std::type_info& member, Engine::Object& object);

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
