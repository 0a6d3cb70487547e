#include "Engine/Content/ContentReader.h"

#include <fmt/format.h>

#include <algorithm>
#include <deque>
#include <nlohmann/json.hpp>
#include <utility>

#include "Engine/Classes/FieldTypes.h"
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
      MakeAsset(*assetClass, _json, std::move(name));
    } else {
      _content.Objects.push_back(MakeObject(_json, std::move(name)));
    }
  }

  void Fill() {
    for (Cloner& cloner : _cloners) cloner.CopyFields();
    for (const Body& body : _bodies) {
      if (!body.Of) continue;  // another part of the text has taken it out again
      At(body.Place, [&] { FillFields(*body.Json, body.Of->RuntimeClass(), body.Of.Get()); });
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
      const auto* source = key->is_string() ? dynamic_cast<Object*>(_find(key->get<std::string>())) : nullptr;
      if (source) object = _cloners.emplace_back().Clone(*source);
      if (!source) Report("there is no template " + key->dump());
    }
    if (!object) object = std::make_unique<Object>(std::move(name));
    Shape(json, *object);
    return object;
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
      ForList(json, [&](const Json& child) { object.AddChild(MakeObject(child)); });
    } else if (key == "parts") {
      for (const auto& [path, part] : json.items()) {
        At(path, [&] {
          if (Object* named = FindObject(object.Children(), path))
            part.is_null() ? DestroyNow(*named) : Shape(part, *named);
        });
      }
    } else if (const Class* its = Class::Find(key); its && its->CanBeMade() && its->IsDerivedFrom(typeid(Component))) {
      if (!json.is_array()) return ShapeComponent(json, *its, 0, object);
      std::size_t index = 0;
      ForList(json, [&](const Json& body) { ShapeComponent(body, *its, index++, object); });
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

  DataAsset& MakeAsset(const Class& assetClass, const Json& json, std::string name) {
    DataAsset& asset = *_content.Assets.emplace_back(assetClass.Make<DataAsset>());
    asset.SetName(std::move(name));
    At(json.begin().key(), [&] { FillFields(*json.begin(), assetClass, &asset); });
    asset.OnLoaded();
    return asset;
  }

  template <class T>
  void FillFields(const Json& json, const Class& itsClass, T* record) {
    if (!json.is_object()) return Report("expected fields in braces");
    for (const auto& [key, value] : json.items()) {
      const auto field = std::ranges::find(itsClass.Fields(), key, &Framework::Field::Name);
      if (field == itsClass.Fields().end()) {
        Report(fmt::format("{} has no field \"{}\"", itsClass.Name(), key));
      } else {
        ReadAt(key, value, *field->Type, field->In(dynamic_cast<void*>(record)));
      }
    }
  }

  void ReadCustom(const Json& json, const Framework::FieldType& type, void* value) override {
    if (!static_cast<const CustomType&>(type).IsReference) {
      const auto& written = static_cast<const WrittenType&>(type);
      if (!written.Read(json, value)) Report(fmt::format("expected {}, not {}", written.Expected, json.dump()));
      return;
    }
    const auto& reference = static_cast<const ReferenceType&>(type);
    if (json.is_null()) {
      *static_cast<AnyRef*>(value) = {};
    } else if (Entity* target = FindTarget(json); target && !PointTo(reference, value, *target)) {
      Report(fmt::format("{} is no {}", ToText(*target), Framework::TypeName(*reference.Target)));
    }
  }

  // Reports when there is none.
  Entity* FindTarget(const Json& json) {
    if (const Class* assetClass = ClassUnder<DataAsset>(json)) return &MakeAsset(*assetClass, json, {});
    if (!json.is_string()) return Report("expected the name of what is referred to"), nullptr;
    const auto key = json.get<std::string>();
    if (key.starts_with('#')) return FindObject(_content.Objects, std::string_view(key).substr(1));
    Entity* found = _find(key);
    if (!found) Report(fmt::format("there is no \"{}\"", key));
    return found;
  }

  Object* FindObject(const std::vector<std::unique_ptr<Object>>& objects, std::string_view path) {
    const std::vector<Object*> found = FindNamed(objects, path);
    if (found.size() == 1) return found[0];
    Report(fmt::format("{} called \"{}\"", found.empty() ? "there is no object" : "there are several objects", path));
    return nullptr;
  }

  const Json _json;
  const std::string _file;
  Content& _content;
  const ContentSource _find;
  std::vector<Cloner> _cloners;
  std::vector<Body> _bodies;
};

// Files ask for each other while they are read. Components get their fields once every file that was asked for has been
// described, each file after the templates that it is made of: a template may refer to one that it is part of.
std::deque<std::unique_ptr<Reader>> described;
bool isReading = false;

}  // namespace

Entity* Content::Main() const {
  if (!Assets.empty()) return Assets.front().get();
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
