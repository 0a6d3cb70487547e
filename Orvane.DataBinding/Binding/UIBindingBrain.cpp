#include "Orvane.DataBinding/Binding/UIBindingBrain.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Log/Log.h"
#include "Engine/Objects/World.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace DataBinding {
namespace {

const Engine::Register<UIBindingBrain> classes;

// What belongs to a view. Listeners of the model may change the tree while it is being bound, hence the references.
struct ViewParts {
  struct Place {
    Ref<Engine::Object> Object;
    int Depth;
  };
  std::vector<Place> Objects;  // nearest first
  std::vector<Ref<BindingBehaviour>> Behaviours;

  explicit ViewParts(Engine::Object& root) : Objects{{root, 0}} {
    for (std::size_t i = 0; i < Objects.size(); ++i) {
      const auto [object, depth] = Objects[i];
      if (!object || (depth > 0 && object->Find<UIBindingBrain>())) continue;
      for (BindingBehaviour* behaviour : object->FindAll<BindingBehaviour>()) {
        if (!behaviour->IsUsual) Behaviours.emplace_back(behaviour);
      }
      for (const auto& child : object->Children()) Objects.push_back({*child, depth + 1});
    }
  }
};

}  // namespace

void UIBindingBrain::Initialize(DataBinding::ModelAsset& model) {
  if (_isInitialized) throw Framework::InvalidOperationError("[UIBindingBrain] Was already initialized.");
  _isInitialized = true;
  _bound = model;
  _unbound.clear();
  ViewParts view(Owner());

  model.ForMembers([&](std::string_view name, const MemberType& type, void* member) {
    bool isBound = false;
    const auto connect = [&](BindingBehaviour& behaviour) {
      _connected.emplace_back(behaviour);
      isBound = true;
      Engine::Guard([&] {
        if (type.Connect(member, behaviour, model)) return;
        Engine::Log::Error(fmt::format("{} doesn't fit {}.{}.", ToText(behaviour), model.Name(), name));
      });
    };

    std::vector<const Engine::Object*> served;  // by a behaviour of their own
    for (Ref<BindingBehaviour>& named : view.Behaviours) {
      if (!named || named->MemberName() != name) continue;
      served.push_back(&named->Owner());
      connect(*std::exchange(named, nullptr));
    }

    std::optional<int> foundAt;
    for (const auto& [object, depth] : view.Objects) {
      if (foundAt && depth > *foundAt) break;
      if (!object || (name == "IsActive" ? depth != 0 : object->Name() != name)) continue;
      BindingBehaviour* added = nullptr;
      if (std::ranges::find(served, object.Get()) == served.end() && !type.Adopt(member, *object, added)) continue;
      foundAt = depth;
      isBound = true;
      if (!added) continue;
      added->IsUsual = true;
      connect(*added);
    }
    if (!isBound && std::ranges::find(_unused, name) == _unused.end()) _unbound.emplace_back(name);
  });

  for (const Ref<BindingBehaviour>& left : view.Behaviours) {
    if (!left) continue;
    Engine::Log::Error(fmt::format("{}: {} has no member \"{}\".", ToText(*left), model.Name(), left->MemberName()));
  }
}

void UIBindingBrain::Dispose() {
  for (const Ref<BindingBehaviour>& behaviour : std::exchange(_connected, {})) {
    if (!behaviour) continue;
    behaviour->Disconnect();
    if (behaviour->IsUsual) Destroy(*behaviour);
  }
  _isInitialized = false;
}

void UIBindingBrain::DeclareFields(Framework::Fields<UIBindingBrain> fields) {
  fields("Unused", &UIBindingBrain::_unused);
  fields("Model", &UIBindingBrain::_model);
}

}  // namespace DataBinding
