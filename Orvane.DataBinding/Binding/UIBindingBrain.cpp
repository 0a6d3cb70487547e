#include "Orvane.DataBinding/Binding/UIBindingBrain.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Log/Log.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace DataBinding {
namespace {

const Engine::Register<UIBindingBrain> classes;

// While view and model are being joined, code that listens to the model may destroy some of these parts. The references
// to them are null then.
struct ViewParts {
  struct Place {
    Ref<Engine::Object> Object;
    int Depth;  // 0 for the root, 1 for its children, and so on
  };
  std::vector<Place> Objects;                     // those that are nearer to the root come first
  std::vector<Ref<BindingBehaviour>> Behaviours;  // those from content that aren't connected to a member yet

  // Lists the objects and behaviours of a view, which are then joined to the members of a model.
  explicit ViewParts(Engine::Object& root) : Objects{{root, 0}} {
    // The list grows during this loop: each object puts its children at the end.
    for (std::size_t i = 0; i < Objects.size(); ++i) {
      const auto [object, depth] = Objects[i];
      const bool hasOtherBrain = object && depth > 0 && object->Find<UIBindingBrain>();
      // An object that was just destroyed stays in its place until the end of the frame, but its reference is null. And
      // what is on and below an object with another brain belongs to that brain.
      if (!object || hasOtherBrain) continue;

      // IsUsual is true for behaviours that the program has added itself, for an earlier model. They are only left
      // over. What counts are those from the view's JSON file.
      for (BindingBehaviour* behaviour : object->FindAll<BindingBehaviour>()) {
        const bool isFromJsonFile = !behaviour->IsUsual;
        if (isFromJsonFile) Behaviours.emplace_back(behaviour);
      }
      for (const auto& child : object->Children()) Objects.push_back({*child, depth + 1});
    }
  }
};

// Joins one property or command of a model to the widgets that show or raise it.
class MemberBinder {
 public:
  // Bind adds each behaviour that it connects to the list `connected`, so that all of them can be disconnected later.
  MemberBinder(ModelAsset& model, std::string_view name, const MemberType& type, void* member,
               std::vector<Ref<BindingBehaviour>>& connected)
      : _model(model), _name(name), _type(type), _member(member), _connected(connected) {}

  // Returns false if the view has neither an object nor a behaviour for the member.
  bool Bind(ViewParts& view) {
    ConnectNamedBehaviours(view);
    const bool hasObject = JoinNearestObjects(view);
    return hasObject || !_objectsWithBehaviour.empty();
  }

 private:
  // Connects the behaviours that name this member in the view's JSON file, and takes them out of the view's list. What
  // is still in the list when all members of the model are joined is reported, because it names no member.
  void ConnectNamedBehaviours(ViewParts& view) {
    for (Ref<BindingBehaviour>& behaviour : view.Behaviours) {
      if (!behaviour || behaviour->MemberName() != _name) continue;
      _objectsWithBehaviour.push_back(&behaviour->Owner());  // so that JoinNearestObjects adds no second behaviour
      Connect(*std::exchange(behaviour, nullptr));
    }
  }

  // Joins the member to the object that has its name and a widget for it, such as a text. If there are several, those
  // nearest to the root are taken.
  bool JoinNearestObjects(const ViewParts& view) {
    std::optional<int> nearestDepth;
    for (const auto& [object, depth] : view.Objects) {
      if (nearestDepth && depth > *nearestDepth) break;
      if (!object || !IsForMember(*object, depth)) continue;

      // An object that has a behaviour for this member from its JSON file is joined already. For any other, Adopt
      // returns false if the object has no widget for the member. If it has one, Adopt adds a behaviour, which is
      // connected below. Only a member that is a mere reference to the widget needs none: Adopt sets it, and `added`
      // stays null.
      BindingBehaviour* added = nullptr;
      const bool hasBehaviour = std::ranges::find(_objectsWithBehaviour, object.Get()) != _objectsWithBehaviour.end();
      if (!hasBehaviour && !_type.Adopt(_member, *object, added)) continue;

      nearestDepth = depth;
      if (added) {
        added->IsUsual = true;  // it isn't from the JSON file, so UIBindingBrain::Dispose will remove it again
        Connect(*added);
      }
    }
    return nearestDepth.has_value();
  }

  // The member IsActive belongs to the view's root, whatever the root is called.
  bool IsForMember(const Engine::Object& object, int depth) const {
    return _name == "IsActive" ? depth == 0 : object.Name() == _name;
  }

  void Connect(BindingBehaviour& behaviour) {
    _connected.emplace_back(behaviour);
    // If this fails, the error is logged, and the next members are still joined.
    Engine::Guard([&] {
      const bool fits = _type.Connect(_member, behaviour, _model);
      if (!fits) Engine::Log::Error(fmt::format("{} doesn't fit {}.{}.", ToText(behaviour), _model.Name(), _name));
    });
  }

  ModelAsset& _model;
  std::string_view _name;
  const MemberType& _type;
  void* _member;
  std::vector<Ref<BindingBehaviour>>& _connected;
  std::vector<const Engine::Object*>
      _objectsWithBehaviour;  // the objects on which content has put a behaviour for this member
};

}  // namespace

// Joins the view to a model: each member of the model to the object that shows it. Notes in _unbound which members have
// found no object, so that a test can report them. Those that the view's JSON file lists as unused are left out.
void UIBindingBrain::Initialize(DataBinding::ModelAsset& model) {
  if (_isInitialized) throw Framework::InvalidOperationError("[UIBindingBrain] Was already initialized.");
  _isInitialized = true;
  _bound = model;
  _unbound.clear();

  ViewParts view(Owner());
  model.ForMembers([&](std::string_view name, const MemberType& type, void* member) {
    const bool isBound = MemberBinder(model, name, type, member, _connected).Bind(view);
    const bool isUnused = std::ranges::find(_unused, name) != _unused.end();
    if (!isBound && !isUnused) _unbound.emplace_back(name);
  });

  // Bind has taken the behaviours that it could connect out of this list. The others name no member of the model.
  for (const Ref<BindingBehaviour>& left : view.Behaviours) {
    if (!left) continue;
    Engine::Log::Error(fmt::format("{}: {} has no member \"{}\".", ToText(*left), model.Name(), left->MemberName()));
  }
}

// Separates the view from its model. The behaviours that Initialize has added for this model are removed, and those
// from the view's JSON file stay for the next model.
void UIBindingBrain::Dispose() {
  for (const Ref<BindingBehaviour>& behaviour : std::exchange(_connected, {})) {
    if (!behaviour) continue;
    behaviour->Disconnect();
    const bool wasAddedByInitialize = behaviour->IsUsual;
    if (wasAddedByInitialize) Destroy(*behaviour);
  }
  _isInitialized = false;
}

void UIBindingBrain::DeclareFields(Framework::Fields<UIBindingBrain> fields) {
  fields("Unused", &UIBindingBrain::_unused);
  fields("Model", &UIBindingBrain::_model);
}

}  // namespace DataBinding
