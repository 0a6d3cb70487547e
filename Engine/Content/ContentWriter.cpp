/*
 * Turns a Content into JSON, starting at WriteAll, which chooses between one asset, one object and
 * a list of objects. Objects are written recursively with their children. Components and assets
 * both pass through WriteOwn, which drops the fields that equal those of a newly made instance.
 * References inside those fields end up in WriteCustom, which can call WriteAsset again for an
 * asset that has no key.
 */
#include "Engine/Content/ContentWriter.h"

#include <nlohmann/json.hpp>

#include "Engine/Content/References.h"
#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonFieldWriter.h"

namespace Engine {
namespace {

using Framework::FieldTypeOf;

class Writer : public Framework::JsonFieldWriter {
 public:
  using KeyOf = Framework::FunctionRef<std::string(const Entity&)>;

  Writer(const Content& content, KeyOf keyOf) : _content(content), _keyOf(keyOf) {}

  Json WriteAll() {
    if (_content.Objects.empty() && !_content.Assets.empty()) {
      Json json = WriteAsset(*_content.Assets.front());
      json.begin()->erase("name");  // that is the file's
      return json;
    }
    // One object is written bare, as a template is. Several become a list, and content with
    // neither objects nor assets gives [].
    if (_content.Objects.size() == 1) return WriteObject(*_content.Objects.front());
    return WriteObjects(_content.Objects);
  }

 private:
  Json WriteObjects(const std::vector<std::unique_ptr<Object>>& objects) {
    Json written = Json::array();
    for (const auto& object : objects) written.push_back(WriteObject(*object));
    return written;
  }

  Json WriteObject(const Object& object) {
    const Placement& local = object.Local();
    const Placement unset;
    Json json{{"name", object.Name()}};
    if (!object.IsActive()) json["active"] = false;
    if (object.Layer() != 0) json["layer"] = LayerName(object.Layer());
    if (local.Position != unset.Position) json["position"] = Write(FieldTypeOf<Vector3>::Type, &local.Position);
    if (local.Rotation != unset.Rotation) json["rotation"] = Write(FieldTypeOf<Rotation>::Type, &local.Rotation);
    if (local.Scale != unset.Scale) json["scale"] = Write(FieldTypeOf<Vector3>::Type, &local.Scale);
    for (const auto& component : object.Components()) {
      const Class& its = component->RuntimeClass();
      if (Class::Find(its.Name()) != &its) continue;  // made by code alone
      Json fields = WriteOwn(its, component.get());
      // The first component of a class is stored as a plain object. A second one turns that entry
      // into a list of two, and later ones are appended to the list.
      Json& place = json[its.Name()];
      if (place.is_object()) place = Json::array({std::move(place)});
      place.is_array() ? place.push_back(std::move(fields)) : void(place = std::move(fields));
    }
    if (!object.Children().empty()) json["children"] = WriteObjects(object.Children());
    return json;
  }

  Json WriteAsset(const DataAsset& asset) {
    const Class& its = Class::Get(typeid(asset));
    return Json::object({{its.Name(), WriteOwn(its, &asset)}});
  }

  // The fields in which the object differs from a new one.
  template <class T>
  Json WriteOwn(const Class& its, const T* object) {
    // The cast to void gives the start of the complete object, even if T is a base class that lies
    // elsewhere in it.
    Json written = WriteFields(its.Fields(), dynamic_cast<const void*>(object));
    const auto unchanged = its.Make<T>();
    // Without a default instance there is nothing to compare with, so all fields are kept.
    if (!unchanged) return written;
    const Json before = WriteFields(its.Fields(), dynamic_cast<const void*>(unchanged.get()));
    // The loop runs over the defaults, because erasing from the JSON that is being iterated would
    // invalidate the iterator.
    for (const auto& [key, value] : before.items()) {
      if (written[key] == value) written.erase(key);
    }
    return written;
  }

  Json WriteCustom(const Framework::FieldType& type, const void* value) override {
    if (!static_cast<const CustomType&>(type).IsReference) return static_cast<const WrittenType&>(type).Write(value);
    const auto& reference = static_cast<const ReferenceType&>(type);
    const Entity* target = reference.Get(value);
    if (!target) return {};
    // The key is tried before anything else, so an asset that has one is referred to and not
    // written out again.
    if (std::string key = _keyOf(*target); !key.empty()) return key;
    if (const auto* asset = dynamic_cast<const DataAsset*>(target)) return WriteAsset(*asset);

    const auto* component = dynamic_cast<const Component*>(target);
    const Object& object = component ? component->Owner() : dynamic_cast<const Object&>(*target);
    std::string path = object.Name();
    std::vector<Object*> named = FindNamed(_content.Objects, path);
    // Puts the names of parents in front until the path fits one object. If both "First" and
    // "Second" have a "Title", the path grows from "Title" to "First/Title".
    for (const Object* above = object.Parent(); named.size() > 1 && above; above = above->Parent()) {
      path.insert(0, above->Name() + "/");
      named = FindNamed(_content.Objects, path);
    }
    AnyRef read;
    // Resolves the path again as a check. PointTo takes the first component that fits, so a
    // reference to the second of two equal components gives another id and ends in the error.
    if (named.size() != 1 || !PointTo(reference, &read, *named[0]) || read.InstanceId() != target->InstanceId()) {
      throw Framework::InvalidOperationError("No text can name " + ToText(*target) + ".");
    }
    return "#" + path;
  }

  const Content& _content;
  KeyOf _keyOf;
};

}  // namespace

nlohmann::ordered_json WriteContent(const Content& content,
                                    Framework::FunctionRef<std::string(const Entity& other)> keyOf) {
  return Writer(content, keyOf).WriteAll();
}

}  // namespace Engine
