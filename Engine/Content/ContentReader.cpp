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

const Framework::Field* FirstOwnField(const Class& itsClass) {
  constexpr std::size_t common = 1;  // every component has the field "enabled" before its own, and every asset "name"
  return itsClass.Fields().size() > common ? &itsClass.Fields()[common] : nullptr;
}

const ReferenceType* AsReference(const Framework::FieldType& type) {
  const bool isOne = type.Kind == Framework::FieldKind::Custom && static_cast<const CustomType&>(type).IsReference;
  return isOne ? static_cast<const ReferenceType*>(&type) : nullptr;
}

// In "BoxCollider": [{ ... }, { ... }], the list describes two components. But "BoxCollider": [2, 3, 0.1] is a single
// one, and the list is the value of its first field.
bool IsListOfComponents(const Json& json, const Class& itsClass) {
  if (!json.is_array()) return false;
  const bool hasOnlyBraces =
      std::ranges::all_of(json, [](const Json& each) { return each.is_object() || each.is_null(); });
  if (hasOnlyBraces) return true;

  // The list contains values such as numbers. If the first field of the class can be written as a list, it gets all of
  // them. Otherwise, there is one component for each value.
  const Framework::Field* const first = FirstOwnField(itsClass);
  if (!first || AsReference(*first->Type)) return true;  // a reference is Custom too, but never written as a list
  using enum Framework::FieldKind;
  const Framework::FieldKind kind = first->Type->Kind;
  return kind != List && kind != Record && kind != Custom;  // values of these kinds can be written as a list
}

// Reads one file, in two steps. Describe makes all objects and assets, and Fill sets the fields of the components. In
// between, other files can be read, so that a field can refer to an object in any of them.
class Reader : public Framework::JsonFieldReader {
 public:
  Reader(Json json, std::string place, Content& content, ContentSource find)
      : JsonFieldReader(Gaps::Keep),
        _json(std::move(json)),
        _file(std::move(place)),
        _content(content),
        _find(std::move(find)) {}

  // Makes the objects and assets that the text describes. The fields of components stay empty until Fill sets them.
  void Describe(std::string name) {
    if (_json.is_array()) {  // a scene
      ForList(_json, [&](const Json& root) { _content.Objects.push_back(MakeObject(root)); });
    } else if (const Class* assetClass = ClassUnder<DataAsset>(_json)) {  // a data asset: { "Biome": { ... } }
      WithErrorPlace(_json.begin().key(), [&] { MakeAsset(assetClass, *_json.begin(), std::move(name)); });
    } else {  // a template
      _content.Objects.push_back(MakeObject(_json, std::move(name)));
    }
  }

  // Sets the fields of all components that Describe has made. A component that came with a template first gets the
  // template's values, through a Cloner, and then those that stand in this file, in its Body.
  void Fill() {
    for (Cloner& cloner : _cloners) cloner.CopyFields();
    for (const Body& body : _bodies) {
      if (!body.Of) continue;       // another part of the text has removed the component again
      _holder = &body.Of->Owner();  // the search for objects that the fields name begins here
      void* const wholeComponent = dynamic_cast<void*>(body.Of.Get());
      WithErrorPlace(body.Place, [&] { FillFields(*body.Json, body.Of->RuntimeClass(), wholeComponent); });
    }

    // A reference that the file leaves out, such as the field Title, now refers to the nearest object that is called
    // "Title".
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
  // The text of a component whose fields still have to be read.
  struct Body {
    const Json* Json;
    Ref<Component> Of;
    std::string Place;  // in the file, for errors
  };

  template <class Call>
  void ForList(const Json& json, const Call& call) {
    if (!json.is_array()) return Report("expected a list");
    for (std::size_t i = 0; i < json.size(); ++i) WithErrorPlace(std::to_string(i), [&] { call(json[i]); });
  }

  // Makes an object with everything inside it. If the text names a template, it begins as a copy of that. The fields of
  // its components are only set later, by Fill: first to the template's values, and then to those in the text.
  std::unique_ptr<Object> MakeObject(const Json& json, std::string name = {}) {
    std::unique_ptr<Object> object;
    if (const auto key = json.find("template"); key != json.end()) {
      const Object* const source = key->is_string() ? FindTemplate(*key) : nullptr;
      if (source) {
        object = _cloners.emplace_back().Clone(*source);
      } else {
        Report("there is no template " + key->dump());
      }
    }
    if (!object) object = std::make_unique<Object>();
    if (!name.empty()) object->SetName(std::move(name));
    // FillReferencesByName will let empty fields that are called like this object refer to it.
    _madeHere.insert(object->InstanceId());
    Shape(json, *object);  // changes everything but the fields, as the text says
    return object;
  }

  Object* FindTemplate(const Json& key) { return dynamic_cast<Object*>(_find(key.get<std::string>(), nullptr)); }

  // Children stand in a list, or in braces with their names.
  void AddChildren(const Json& json, Object& parent) {
    if (!json.is_object()) return ForList(json, [&](const Json& child) { parent.AddChild(MakeObject(child)); });
    for (const auto& [name, child] : json.items()) {
      WithErrorPlace(name, [&] {
        // "Coin": "Icon" is short for "Coin": { "template": "Icon" }.
        parent.AddChild(child.is_string() ? MakeObject(Json{{"template", child}}, name) : MakeObject(child, name));
      });
    }
  }

  // Changes the object as the text says. The fields of its components are set later, by Fill.
  void Shape(const Json& json, Object& object) {
    if (!json.is_object()) return Report("expected an object in braces");

    // An object from a template has properties already. Those that the text doesn't mention stay as they are.
    std::string name = object.Name();
    bool isActive = object.IsActive();
    std::string layer = LayerName(object.Layer());
    Placement local = object.Local();
    const struct {
      std::string_view Key;
      const Framework::FieldType& Type;
      void* Value;
    } properties[] = {{"name", FieldTypeOf<std::string>::Type, &name},
                      {"active", FieldTypeOf<bool>::Type, &isActive},
                      {"layer", FieldTypeOf<std::string>::Type, &layer},
                      {"position", FieldTypeOf<Vector3>::Type, &local.Position},
                      {"rotation", FieldTypeOf<Rotation>::Type, &local.Rotation},
                      {"scale", FieldTypeOf<Vector3>::Type, &local.Scale}};
    for (const auto& [key, value] : json.items()) {
      const auto property = std::ranges::find(properties, key, [](const auto& each) { return each.Key; });
      if (property != std::end(properties)) {
        ReadAt(key, value, property->Type, property->Value);
      } else if (key != "template") {
        WithErrorPlace(key, [&] { ShapePart(key, value, object); });
      }
    }
    object.SetName(std::move(name));
    object.SetActive(isActive);
    object.SetLayer(LayerNumber(layer));
    object.SetLocal(local);
  }

  // `key` is "children", "parts" or the name of a component's class.
  void ShapePart(const std::string& key, const Json& json, Object& object) {
    if (key == "children") return AddChildren(json, object);
    if (key == "parts") return ShapeParts(json, object);

    const Class* const componentClass = Class::Find(key);
    const bool isNameOfClass = key[0] >= 'A' && key[0] <= 'Z';
    // A tool that has only a part of the game's code sets ClassesLeftOut.
    if (ClassesLeftOut && !componentClass && isNameOfClass) {
      ClassesLeftOut->insert(key);
      return;
    }
    const bool isComponent =
        componentClass && componentClass->CanBeMade() && componentClass->IsDerivedFrom(typeid(Component));
    if (!isComponent) return Report("is neither a property of objects nor a component class");
    if (!IsListOfComponents(json, *componentClass)) return ShapeComponent(json, *componentClass, 0, object);
    std::size_t index = 0;
    ForList(json, [&](const Json& body) { ShapeComponent(body, *componentClass, index++, object); });
  }

  // Changes objects that came with this object from a template.
  void ShapeParts(const Json& json, Object& object) {
    for (const auto& [path, part] : json.items()) {
      WithErrorPlace(path, [&] {
        Object* const named = TheOne(FindNearest(Pointers(object.Children()), path), path);
        if (!named) return;  // TheOne has reported that there is no such object, or that there are several
        if (part.is_null()) {
          DestroyNow(*named);
        } else {
          Shape(part, *named);
        }
      });
    }
  }

  // The object may already have the component from a template. If it has several of this class, `index` says which of
  // them is meant.
  void ShapeComponent(const Json& json, const Class& itsClass, std::size_t index, Object& object) {
    std::vector<Component*> ofClass;
    for (const auto& component : object.Components()) {
      if (&component->RuntimeClass() == &itsClass) ofClass.push_back(component.get());
    }
    const bool exists = index < ofClass.size();

    if (json.is_null()) {
      if (exists) DestroyNow(*ofClass[index]);  // null removes what came with the template
      return;
    }
    Component& component = exists ? *ofClass[index] : object.Add(itsClass);
    if (!exists) _madeHere.insert(component.InstanceId());  // so FillReferencesByName sets all its empty references
    // Fill reads the component's fields later, when all objects exist.
    const std::string place = Place().substr(1);  // without the "/", which WithErrorPlace adds again
    _bodies.push_back({.Json = &json, .Of = component, .Place = place});
  }

  // For { "Biome": { ... } }, returns the class Biome if there is one.
  template <class Base>
  const Class* ClassUnder(const Json& json) const {
    const Class* const found = json.is_object() && json.size() == 1 ? Class::Find(json.begin().key()) : nullptr;
    return found && found->CanBeMade() && found->IsDerivedFrom(typeid(Base)) ? found : nullptr;
  }

  // Makes an asset of the expected class. If the text names another asset as its template, the new one begins as a copy
  // of that. In this case, `assetClass` may be null, and the template decides the class.
  DataAsset* MakeAsset(const Class* assetClass, const Json& json, std::string name) {
    const DataAsset* source = nullptr;
    if (const auto key = json.find("template"); key != json.end()) {
      if (key->is_string()) source = dynamic_cast<DataAsset*>(_find(key->get<std::string>(), assetClass));
      if (!source) Report("there is no asset " + key->dump());
    }

    // The more special of the two classes wins: if a Condition is expected, and the template is a TimeCondition, or the
    // other way round, the new asset is a TimeCondition.
    const Class* const sourceClass = source ? Class::Find(typeid(*source)) : nullptr;
    if (sourceClass && (!assetClass || sourceClass->IsDerivedFrom(assetClass->Type()))) assetClass = sourceClass;
    if (!assetClass) {
      Report("expected the name of what is referred to");
      return nullptr;
    }

    DataAsset& asset = *_content.Assets.emplace_back(assetClass->Make<DataAsset>());
    void* const record = dynamic_cast<void*>(&asset);
    if (source) {
      // Null if the template is of a wrong kind: neither of the two classes is derived from the other.
      void* const copy = sourceClass ? assetClass->Cast(record, sourceClass->Type()) : nullptr;
      if (copy) {
        sourceClass->CopyFields(copy, dynamic_cast<const void*>(source));
      } else {
        Report(fmt::format("{} is no {}", ToText(*source), assetClass->Name()));
      }
    }
    asset.SetName(std::move(name));
    FillFields(json, *assetClass, record);
    asset.OnLoaded();
    return &asset;
  }

  // `record` is a component or an asset.
  void FillFields(const Json& json, const Class& itsClass, void* record) {
    if (!json.is_object()) {  // it is only the value of the first field
      const Framework::Field* const first = FirstOwnField(itsClass);
      if (!first) return Report("expected fields in braces");
      return Read(json, *first->Type, first->In(record));
    }
    for (const auto& [key, value] : json.items()) {
      const auto field = std::ranges::find(itsClass.Fields(), key, &Framework::Field::Name);
      if (field != itsClass.Fields().end()) {
        ReadAt(key, value, *field->Type, field->In(record));
      } else {
        // The "template" of an asset isn't a field, and MakeAsset has read it already.
        const bool isTemplate = key == "template" && itsClass.IsDerivedFrom(typeid(DataAsset));
        if (!isTemplate) Report(fmt::format("{} has no field \"{}\"", itsClass.Name(), key));
      }
    }
  }

  // Sets the references that the text leaves out: a field called Title then refers to the nearest object "Title" inside
  // the object that has the component.
  //
  // If the component came with a template, this was already done for the objects of the template. So now, the field can
  // only refer to an object that this file has added.
  void FillReferencesByName(Component& component) {
    const bool isNew = _madeHere.contains(component.InstanceId());
    void* const wholeComponent = dynamic_cast<void*>(&component);  // `component` itself may only be a part of it
    for (const Framework::Field& field : component.RuntimeClass().ReferringFields()) {
      const ReferenceType* const reference = AsReference(*field.Type);
      if (!reference) continue;  // such as a list of references
      void* const value = field.In(wholeComponent);
      const bool isSet =
          reference->Get(value) || _referencesInText.contains(value);  // the text may have set it to null
      if (isSet) continue;
      FindNearest(component.Owner(), field.Name, [&](Object& named) {
        return (isNew || _madeHere.contains(named.InstanceId())) && PointTo(*reference, value, named);
      });
    }
  }

  // Reads any value. JsonFieldReader does most of the work, but in content, a record with several fields can be written
  // as a single value: a colour as "Gold", and a vector as 1 if all of its parts are 1.
  void Read(const Json& json, const Framework::FieldType& type, void* value) override {
    const bool isBareValue = json.is_primitive() && !json.is_null();
    if (type.Kind == Framework::FieldKind::Record && isBareValue) {
      return ReadBare(json, static_cast<const Framework::RecordType&>(type), value);
    }
    // An AssetReference only keeps the address of an asset, which is loaded later. These addresses are listed, so that
    // Assets::CheckAll can find out whether the assets exist.
    const AddressType* const address = AddressType::From(type);
    if (address && json.is_string() && json != "") {
      _content.Addresses.push_back({.Key = json.get<std::string>(), .Type = address, .Place = _file + Place()});
    }
    JsonFieldReader::Read(json, type, value);
  }

  // Reads a record, which has several fields, if it is written as a single value, such as the colour "Gold".
  void ReadBare(const Json& json, const Framework::RecordType& type, void* value) {
    const std::type_info& itsClass = *type.Class;
    const bool isVector = itsClass == typeid(Vector2) || itsClass == typeid(Vector3) || itsClass == typeid(Vector4);
    if (itsClass == typeid(Color)) {
      // "Gold" is a colour of the asset "Palette". The null says that _find may return an asset of any class.
      const auto findPalette = [&](std::string_view key) { return dynamic_cast<const Palette*>(_find(key, nullptr)); };
      const auto color = json.is_string() ? ParseColor(json.get<std::string>(), findPalette) : std::nullopt;
      if (!color) return Report("there is no colour " + json.dump());
      *static_cast<Color*>(value) = *color;
    } else if (isVector) {
      if (!json.is_number()) return Report("expected numbers, not " + json.dump());
      for (const Framework::Field& field : type.Fields()) Read(json, *field.Type, field.In(value));
    } else {
      JsonFieldReader::Read(Json::array({json}), type, value);  // the value of the first field
    }
  }

  // Reads a value of a type that the framework doesn't know: a reference, or a type that has its own function for
  // reading.
  void ReadCustom(const Json& json, const Framework::FieldType& type, void* value) override {
    const ReferenceType* const reference = AsReference(type);
    if (!reference) {
      const auto& written = static_cast<const WrittenType&>(type);
      if (!written.Read(json, value)) Report(fmt::format("expected {}, not {}", written.Expected, json.dump()));
      return;
    }

    _referencesInText.insert(value);  // keeps FillReferencesByName from looking for another target
    if (json.is_null()) {
      *static_cast<AnyRef*>(value) = {};
      return;
    }
    Entity* const target = FindTarget(json, *reference);
    if (!target) return;  // this was reported already
    if (!PointTo(*reference, value, *target)) {
      Report(fmt::format("{} is no {}", ToText(*target), Framework::TypeName(*reference->Target)));
    }
  }

  // Returns what a reference in the text refers to. "#Title" is an object that exists already, any other text is the
  // key of an asset or a template, and braces describe a new asset.
  Entity* FindTarget(const Json& json, const ReferenceType& reference) {
    // Only data assets can be made here. So `wanted` is null if an object, a component or an interface is expected. For
    // an interface, braces have to name the class of the new asset.
    const Class* wanted = Class::Find(*reference.Target);
    const bool isAsset = wanted && wanted->CanBeMade() && wanted->IsDerivedFrom(typeid(DataAsset));
    if (!isAsset) wanted = nullptr;

    if (json.is_string()) {
      // Where an asset is expected, "#" begins a short text, such as the colour "#FFFFFF".
      const auto key = json.get<std::string>();
      if (key.starts_with('#') && !isAsset) return FindObject(std::string_view(key).substr(1));
      Entity* const found = _find(key, wanted);  // lets the wanted class make an asset of a short text
      if (!found) Report(fmt::format("there is no \"{}\"", key));
      return found;
    }

    // The braces describe a new asset. { "Say": { ... } } begins with the name of its class. But { "Texture": "wood" }
    // only has fields of the expected class, here Sprite: there is a class Texture too, but a texture isn't a sprite.
    const Class* const named = ClassUnder<DataAsset>(json);
    const bool isClass = named && (!wanted || named->IsDerivedFrom(wanted->Type()));
    if (!isClass) return MakeAsset(wanted, json, {});  // if `wanted` is null, the class is that of their "template"
    DataAsset* made = nullptr;
    WithErrorPlace(json.begin().key(), [&] { made = MakeAsset(named, *json.begin(), {}); });
    return made;
  }

  // Finds the object that "#Title" or "#First/Title" names. Looks inside the object whose component has the reference,
  // then inside its parent, and so on, and at last in the whole file.
  Object* FindObject(std::string_view path) {
    std::vector<Object*> found;
    for (Object* from = _holder; from && found.empty(); from = from->Parent()) found = FindNearest({from}, path);
    if (found.empty()) found = FindNearest(Pointers(_content.Objects), path);
    return TheOne(found, path);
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
  const std::string _file;  // its name, for errors
  Content& _content;
  const ContentSource _find;
  std::vector<Cloner> _cloners;             // one for each object that was made from a template
  std::vector<Body> _bodies;                // the components whose fields the text sets
  Object* _holder = nullptr;                // the object whose component is being filled
  std::set<std::uint64_t> _madeHere;        // the ids of objects and components that didn't come with a template
  std::set<const void*> _referencesInText;  // the references that the text sets, even if to null
};

// The files whose objects exist, but whose components still have no values in their fields. Files may refer to each
// other, even in a circle. So the objects of all these files are made first, and the fields are set afterwards, in the
// order of this list. A template comes before the files that use it, because they copy the values of its fields.
std::deque<std::unique_ptr<Reader>> described;
bool isReading = false;  // true while ReadContent runs for the first file, which has asked for the others

}  // namespace

Entity* Content::Main() const {
  if (Objects.empty() && !Assets.empty()) return Assets.front().get();
  return Objects.size() == 1 ? Objects.front().get() : nullptr;
}

DataAsset* Content::FindInside(std::string_view name) const {
  const auto found = std::ranges::find(Assets, name, [](const auto& asset) { return std::string_view(asset->Name()); });
  return found == Assets.end() ? nullptr : found->get();
}

// Makes the objects and assets of a file. If the file refers to other files, these are read too, by further calls of
// this function. When the objects of all these files exist, the first call sets the fields of their components.
void ReadContent(Json json, std::string place, std::string name, Content& content, ContentSource find) {
  const bool isFirst = !isReading;
  isReading = true;
  auto reader = std::make_unique<Reader>(std::move(json), std::move(place), content, std::move(find));
  // Guard logs an error, and then this function goes on. Describe first calls ReadContent for the templates in the
  // file.
  Guard([&] { reader->Describe(std::move(name)); });
  described.push_back(std::move(reader));
  if (!isFirst) return;  // the first call fills this file too

  // Setting the fields may read more files, which are added to the list.
  while (!described.empty()) {
    Guard([] { described.front()->Fill(); });
    described.front()->LogProblems();
    described.pop_front();
  }
  isReading = false;
}

}  // namespace Engine
