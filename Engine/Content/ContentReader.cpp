#include "Engine/Content/ContentReader.h"

#include <fmt/format.h>

#include <algorithm>
#include <deque>
#include <nlohmann/json.hpp>
#include <set>
#include <utility>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Content/AssetReference.h"
#include "Engine/Content/Palette.h"
#include "Engine/Content/References.h"
#include "Engine/Log/Log.h"
#include "Engine/Objects/Cloner.h"
#include "Engine/Objects/World.h"
#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Engine {
namespace {

using Framework::FieldTypeOf;
using Json = nlohmann::ordered_json;

// The first that is not one of those which every component or asset has; null without one.
const Framework::Field* FirstOwnField(const Class& itsClass) {
  constexpr std::size_t common = 1;
  return itsClass.Fields().size() > common ? &itsClass.Fields()[common] : nullptr;
}

const ReferenceType* AsReference(const Framework::FieldType& type) {
  const bool isOne = type.Kind == Framework::FieldKind::Custom && static_cast<const CustomType&>(type).IsReference;
  return isOne ? static_cast<const ReferenceType*>(&type) : nullptr;
}

// A list under a component's class is several components, unless it can be the bare value of one.
bool IsListOfComponents(const Json& json, const Class& itsClass) {
  if (!json.is_array()) return false;
  if (std::ranges::all_of(json, [](const Json& each) { return each.is_object() || each.is_null(); })) return true;
  using enum Framework::FieldKind;
  const Framework::Field* first = FirstOwnField(itsClass);
  if (!first || AsReference(*first->Type)) return true;
  const Framework::FieldKind kind = first->Type->Kind;
  return kind != List && kind != Record && kind != Custom;
}

class Reader : public Framework::JsonFieldReader {
 public:
  Reader(Json json, std::string place, Content& content, ContentSource find)
      : JsonFieldReader(Gaps::Keep),
        _json(std::move(json)),
        _file(std::move(place)),
        _content(content),
        _find(std::move(find)) {}

  // Reads everything but the fields of components.
  void Describe(std::string name) {
    if (_json.is_array()) {
      ForList(_json, [&](const Json& root) { _content.Objects.push_back(MakeObject(root)); });
    } else if (const Class* assetClass = ClassUnder<DataAsset>(_json)) {
      At(_json.begin().key(), [&] { MakeAsset(assetClass, *_json.begin(), std::move(name)); });
    } else {
      _content.Objects.push_back(MakeObject(_json, std::move(name)));
    }
  }

  void Fill() {
    for (Cloner& cloner : _cloners) cloner.CopyFields();
    for (const Body& body : _bodies) {
      if (!body.Of) continue;  // another part of the text has taken it out again
      _holder = &body.Of->Owner();
      At(body.Place, [&] { FillFields(*body.Json, body.Of->RuntimeClass(), dynamic_cast<void*>(body.Of.Get())); });
    }
    for (const auto& root : _content.Objects) {
      root->ForTree([&](Object& object) {
        for (const auto& component : object.Components()) FillReferencesByName(*component);
      });
    }
  }

  void LogProblems() const {
    for (const std::string& problem : Problems()) Log::Error(_file + problem);
  }

 private:
  // The text of a component whose fields are still to be read.
  struct Body {
    const Json* Json;
    Ref<Component> Of;
    std::string Place;
  };

  template <class Call>
  void ForList(const Json& json, const Call& call) {
    if (!json.is_array()) return Report("expected a list");
    for (std::size_t i = 0; i < json.size(); ++i) At(std::to_string(i), [&] { call(json[i]); });
  }

  std::unique_ptr<Object> MakeObject(const Json& json, std::string name = {}) {
    std::unique_ptr<Object> object;
    if (const auto key = json.find("template"); key != json.end()) {
      const auto* source = key->is_string() ? FindTemplate(*key) : nullptr;
      if (source) object = _cloners.emplace_back().Clone(*source);
      if (!source) Report("there is no template " + key->dump());
    }
    if (!object) object = std::make_unique<Object>();
    if (!name.empty()) object->SetName(std::move(name));
    _madeHere.insert(object->InstanceId());
    Shape(json, *object);
    return object;
  }

  Object* FindTemplate(const Json& key) { return dynamic_cast<Object*>(_find(key.get<std::string>(), nullptr)); }

  void AddChildren(const Json& json, Object& parent) {
    if (!json.is_object()) return ForList(json, [&](const Json& child) { parent.AddChild(MakeObject(child)); });
    for (const auto& [name, child] : json.items()) {
      At(name, [&] {
        parent.AddChild(child.is_string() ? MakeObject(Json{{"template", child}}, name) : MakeObject(child, name));
      });
    }
  }

  // Gives the object what the text says of it, save the fields of its components.
  void Shape(const Json& json, Object& object) {
    if (!json.is_object()) return Report("expected an object in braces");
    std::string name = object.Name();
    bool isActive = object.IsActive();
    std::string layer = LayerName(object.Layer());
    Placement local = object.Local();
    const struct {
      std::string_view Key;
      const Framework::FieldType& Type;
      void* Value;
    } own[] = {{"name", FieldTypeOf<std::string>::Type, &name},
               {"active", FieldTypeOf<bool>::Type, &isActive},
               {"layer", FieldTypeOf<std::string>::Type, &layer},
               {"position", FieldTypeOf<Vector3>::Type, &local.Position},
               {"rotation", FieldTypeOf<Rotation>::Type, &local.Rotation},
               {"scale", FieldTypeOf<Vector3>::Type, &local.Scale}};
    for (const auto& [key, value] : json.items()) {
      if (const auto field = std::ranges::find(own, key, [](const auto& each) { return each.Key; });
          field != std::end(own)) {
        ReadAt(key, value, field->Type, field->Value);
      } else if (key != "template") {
        At(key, [&] { ShapePart(key, value, object); });
      }
    }
    object.SetName(std::move(name));
    object.SetActive(isActive);
    object.SetLayer(LayerNumber(layer));
    object.SetLocal(local);
  }

  void ShapePart(const std::string& key, const Json& json, Object& object) {
    if (key == "children") {
      AddChildren(json, object);
    } else if (key == "parts") {
      for (const auto& [path, part] : json.items()) {
        At(path, [&] {
          if (Object* named = TheOne(FindNearest(Pointers(object.Children()), path), path))
            part.is_null() ? DestroyNow(*named) : Shape(part, *named);
        });
      }
    } else if (const Class* its = Class::Find(key); its && its->CanBeMade() && its->IsDerivedFrom(typeid(Component))) {
      if (!IsListOfComponents(json, *its)) return ShapeComponent(json, *its, 0, object);
      std::size_t index = 0;
      ForList(json, [&](const Json& body) { ShapeComponent(body, *its, index++, object); });
    } else if (ClassesLeftOut && !its && key[0] >= 'A' && key[0] <= 'Z') {
      ClassesLeftOut->insert(key);
    } else {
      Report("is neither a property of objects nor a component class");
    }
  }

  // The index counts the components of the class.
  void ShapeComponent(const Json& json, const Class& its, std::size_t index, Object& object) {
    std::vector<Component*> ofClass;
    for (const auto& component : object.Components()) {
      if (&component->RuntimeClass() == &its) ofClass.push_back(component.get());
    }
    if (!json.is_null()) {
      Component& component = index < ofClass.size() ? *ofClass[index] : object.Add(its);
      if (index >= ofClass.size()) _madeHere.insert(component.InstanceId());
      _bodies.push_back({&json, component, Place().substr(1)});
    } else if (index < ofClass.size()) {
      DestroyNow(*ofClass[index]);
    }
  }

  // The class whose name is the only key of the text.
  template <class Base>
  const Class* ClassUnder(const Json& json) const {
    const Class* found = json.is_object() && json.size() == 1 ? Class::Find(json.begin().key()) : nullptr;
    return found && found->CanBeMade() && found->IsDerivedFrom(typeid(Base)) ? found : nullptr;
  }

  // Without a class, a variant has that of its template. Reports when there is none to make.
  DataAsset* MakeAsset(const Class* assetClass, const Json& json, std::string name) {
    const DataAsset* source = nullptr;
    if (const auto key = json.find("template"); key != json.end()) {
      if (key->is_string()) source = dynamic_cast<DataAsset*>(_find(key->get<std::string>(), assetClass));
      if (!source) Report("there is no asset " + key->dump());
    }
    const Class* sourceClass = source ? Class::Find(typeid(*source)) : nullptr;
    if (sourceClass && (!assetClass || sourceClass->IsDerivedFrom(assetClass->Type()))) assetClass = sourceClass;
    if (!assetClass) return Report("expected the name of what is referred to"), nullptr;

    DataAsset& asset = *_content.Assets.emplace_back(assetClass->Make<DataAsset>());
    void* const record = dynamic_cast<void*>(&asset);
    if (void* const shared = sourceClass ? assetClass->Cast(record, sourceClass->Type()) : nullptr) {
      sourceClass->CopyFields(shared, dynamic_cast<const void*>(source));
    } else if (source) {
      Report(fmt::format("{} is no {}", ToText(*source), assetClass->Name()));
    }
    asset.SetName(std::move(name));
    FillFields(json, *assetClass, record);
    asset.OnLoaded();
    return &asset;
  }

  void FillFields(const Json& json, const Class& itsClass, void* record) {
    if (!json.is_object()) {
      const Framework::Field* first = FirstOwnField(itsClass);
      return first ? Read(json, *first->Type, first->In(record)) : Report("expected fields in braces");
    }
    for (const auto& [key, value] : json.items()) {
      const auto field = std::ranges::find(itsClass.Fields(), key, &Framework::Field::Name);
      if (field != itsClass.Fields().end()) {
        ReadAt(key, value, *field->Type, field->In(record));
      } else if (key != "template" || !itsClass.IsDerivedFrom(typeid(DataAsset))) {
        Report(fmt::format("{} has no field \"{}\"", itsClass.Name(), key));
      }
    }
  }

  // What a template left empty stays so, unless the object is one that this file adds.
  void FillReferencesByName(Component& component) {
    const bool isNew = _madeHere.contains(component.InstanceId());
    for (const Framework::Field& field : component.RuntimeClass().ReferringFields()) {
      const ReferenceType* reference = AsReference(*field.Type);
      void* const value = field.In(dynamic_cast<void*>(&component));
      if (!reference || reference->Get(value) || _said.contains(value)) continue;
      FindNearest(component.Owner(), field.Name, [&](Object& named) {
        return (isNew || _madeHere.contains(named.InstanceId())) && PointTo(*reference, value, named);
      });
    }
  }

  void Read(const Json& json, const Framework::FieldType& type, void* value) override {
    if (type.Kind == Framework::FieldKind::Record && json.is_primitive() && !json.is_null()) {
      return ReadBare(json, static_cast<const Framework::RecordType&>(type), value);
    }
    if (const AddressType* address = AddressType::From(type); address && json.is_string() && json != "") {
      _content.Addresses.push_back({json.get<std::string>(), address, _file + Place()});
    }
    JsonFieldReader::Read(json, type, value);
  }

  void ReadBare(const Json& json, const Framework::RecordType& type, void* value) {
    const Framework::FieldList& fields = type.Fields();
    if (*type.Class == typeid(Color)) {
      const auto find = [&](std::string_view key) { return dynamic_cast<const Palette*>(_find(key, nullptr)); };
      const auto color = json.is_string() ? ParseColor(json.get<std::string>(), find) : std::nullopt;
      if (!color) return Report("there is no colour " + json.dump());
      *static_cast<Color*>(value) = *color;
    } else if (*type.Class == typeid(Vector2) || *type.Class == typeid(Vector3) || *type.Class == typeid(Vector4)) {
      if (!json.is_number()) return Report("expected numbers, not " + json.dump());
      for (const Framework::Field& field : fields) Read(json, *field.Type, field.In(value));
    } else {
      JsonFieldReader::Read(Json::array({json}), type, value);
    }
  }

  void ReadCustom(const Json& json, const Framework::FieldType& type, void* value) override {
    const ReferenceType* reference = AsReference(type);
    if (!reference) {
      const auto& written = static_cast<const WrittenType&>(type);
      if (!written.Read(json, value)) Report(fmt::format("expected {}, not {}", written.Expected, json.dump()));
      return;
    }
    _said.insert(value);
    if (json.is_null()) {
      *static_cast<AnyRef*>(value) = {};
    } else if (Entity* target = FindTarget(json, *reference); target && !PointTo(*reference, value, *target)) {
      Report(fmt::format("{} is no {}", ToText(*target), Framework::TypeName(*reference->Target)));
    }
  }

  // Reports when there is none.
  Entity* FindTarget(const Json& json, const ReferenceType& reference) {
    const Class* wanted = Class::Find(*reference.Target);
    if (wanted && !(wanted->CanBeMade() && wanted->IsDerivedFrom(typeid(DataAsset)))) wanted = nullptr;
    if (json.is_string()) {
      const auto key = json.get<std::string>();
      // For an asset "#" can only begin a short text, such as a colour.
      if (key.starts_with('#') && !wanted) return FindObject(std::string_view(key).substr(1));
      Entity* found = _find(key, wanted);
      if (!found) Report(fmt::format("there is no \"{}\"", key));
      return found;
    }
    // A field may be called as a class is: { "Texture": "wood" } is a sprite.
    const Class* named = ClassUnder<DataAsset>(json);
    if (!named || (wanted && !named->IsDerivedFrom(wanted->Type()))) return MakeAsset(wanted, json, {});
    DataAsset* made = nullptr;
    At(json.begin().key(), [&] { made = MakeAsset(named, *json.begin(), {}); });
    return made;
  }

  Object* FindObject(std::string_view path) {
    std::vector<Object*> found;
    for (Object* from = _holder; from && found.empty(); from = from->Parent()) found = FindNearest({from}, path);
    return TheOne(found.empty() ? FindNearest(Pointers(_content.Objects), path) : found, path);
  }

  Object* TheOne(const std::vector<Object*>& found, std::string_view path) {
    if (found.size() == 1) return found[0];
    Report(fmt::format("{} called \"{}\"", found.empty() ? "there is no object" : "there are several objects", path));
    return nullptr;
  }

  static std::vector<Object*> Pointers(const std::vector<std::unique_ptr<Object>>& objects) {
    std::vector<Object*> pointers;
    for (const auto& object : objects) pointers.push_back(object.get());
    return pointers;
  }

  const Json _json;
  const std::string _file;
  Content& _content;
  const ContentSource _find;
  std::vector<Cloner> _cloners;
  std::vector<Body> _bodies;
  Object* _holder = nullptr;          // of the component whose fields are being read
  std::set<std::uint64_t> _madeHere;  // objects and components that came with no template
  std::set<const void*> _said;        // references that the text gives
};

// Files ask for each other while they are read. Components get their fields once every file that was asked for has been
// described, each file after the templates that it is made of: a template may refer to one that it is part of.
std::deque<std::unique_ptr<Reader>> described;
bool isReading = false;

}  // namespace

Entity* Content::Main() const {
  if (Objects.empty() && !Assets.empty()) return Assets.front().get();
  return Objects.size() == 1 ? Objects.front().get() : nullptr;
}

DataAsset* Content::FindInside(std::string_view name) const {
  const auto found = std::ranges::find(Assets, name, [](const auto& asset) { return std::string_view(asset->Name()); });
  return found == Assets.end() ? nullptr : found->get();
}

void ReadContent(Json json, std::string place, std::string name, Content& content, ContentSource find) {
  const bool isFirst = !std::exchange(isReading, true);
  auto reader = std::make_unique<Reader>(std::move(json), std::move(place), content, std::move(find));
  Guard([&] { reader->Describe(std::move(name)); });
  described.push_back(std::move(reader));
  if (!isFirst) return;
  for (; !described.empty(); described.pop_front()) {
    Guard([] { described.front()->Fill(); });
    described.front()->LogProblems();
  }
  isReading = false;
}

}  // namespace Engine
