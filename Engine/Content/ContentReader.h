#pragma once

#include <functional>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Engine/Objects/Object.h"

// Reads content, which is JSON with comments. A file contains one of these:
//
//   a data asset    { "Biome": { "NameTerm": "forest", "Icon": "tree" } }
//   a variant       { "Biome": { "template": "Forest", "Icon": "pine" } }  // like "Forest", with another icon
//   a template      { "position": [0, 10, 0],
//                     "Button": { "Label": "#Title" },                     // a component, under the name of its class
//                     "children": { "Title": { "active": false, "Text": "3 of 5" },
//                                   "Coin": "Icon" } }                     // a child "Coin", made from template "Icon"
//   a scene         [ { ... }, { "template": "Row", "name": "First",       // a copy of "Row" with these changes
//                     "parts": { "Title": { "active": true } } } ]
//
// An object has these properties: name, active (true if left out), layer ("Default" if left out), position, rotation
// (in degrees) and scale. If it has several components of one class, they stand in a list. Children can stand in a list
// too, each with its "name".
//
// If an object is made from a template, "parts" changes the objects inside it. A part or a component that is set to
// null is removed.
//
// A field that is left out keeps its default value. Instead of { "Text": "3 of 5" }, you can write only the value of
// the first field: "3 of 5". One number stands for all parts of a vector. An enumeration is written as the name of its
// member, and a colour as Palette.h says.
//
// A reference is written in one of these ways:
//
//   "#Title", "#First/Title"   an object with this name, or a component of it. It is looked for inside the object
//                              whose component has the reference, and then inside the parents of that object
//   "coin", "Supply/Title"     another file, or an asset inside it; it is loaded too
//   "box"                      a short text that the asset's class can read (DataAsset::ReadText)
//   { "Length": 0.3 }          a new asset of the field's class; { "Say": { ... } } is one of a derived class
//
// If a reference is left out, the name of its field counts: a field "Title" then refers to an object "Title" inside the
// object that has the component. Write null if the field must stay empty.
namespace Engine {

struct AddressType;

// An AssetReference that stands in a file. It is the key of other content, which isn't loaded together with the file.
struct NamedAddress {
  std::string Key;
  const AddressType* Type;
  std::string Place;  // where it stands in the file, for errors
};

// The objects and assets that were made of one file.
struct Content {
  std::vector<std::unique_ptr<Object>> Objects;    // the objects of a scene, or one template
  std::vector<std::unique_ptr<DataAsset>> Assets;  // the file's own asset comes first, then those inside it
  std::vector<NamedAddress> Addresses;

  // The asset or the template that the file describes, or null for a scene with several objects.
  Entity* Main() const;
  DataAsset* FindInside(std::string_view name) const;
};

// Returns the content with this key, and reads it first if needed. Returns null if there is none.
//
// The key can also be a short text, such as "box", or the name of a picture or another file that isn't JSON. `wanted`
// is then the class that makes an asset of it.
using ContentSource = std::function<Entity*(std::string_view key, const Class* wanted)>;

// Makes objects and assets of a file's JSON, and puts them into `content`. `place` names the file in errors, and `find`
// returns what the file refers to. Mistakes are logged, and only what is wrong is left out.
//
// Files may refer to each other, even in a circle. So `find` may call this function again, for another file. After such
// an inner call, the fields of the components are still empty. They are set when the objects of all these files exist.
void ReadContent(nlohmann::ordered_json json, std::string place, std::string name, Content& content,
                 ContentSource find);

// Usually, a component of an unknown class is an error. But some tools show the game's content without having all of
// the game's code. They let this pointer refer to a set. Such components are then left out, and the names of their
// classes are added to the set.
inline std::set<std::string>* ClassesLeftOut = nullptr;

}  // namespace Engine
