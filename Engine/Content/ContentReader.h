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

// Authored content is text made for people:
//
//   a data asset    { "Biome": { "NameTerm": "forest", "Icon": "tree" } }
//   a variant       { "Biome": { "template": "Forest", "Icon": "pine" } }  // as that asset, except for what follows
//   a template      { "position": [0, 10, 0],
//                     "Button": { "Label": "#Title" },                     // components stand under their class
//                     "children": { "Title": { "active": false, "Text": "3 of 5" },
//                                   "Coin": "Icon" } }                     // an object's name, and its template
//   a scene         [ { ... }, { "template": "Row", "name": "First",       // a copy, except for what follows
//                     "parts": { "Title": { "active": true } } } ]
//
// Objects have a name, active (true), layer ("Default"), position, rotation (in degrees) and scale; several components
// of one class stand in a list, and so may children, each with its "name". Within a template made from another, "parts"
// names what is below; a part or a component that is null is left out.
//
// Fields that the text leaves out keep the value that the constructor gave them. A bare value in place of the braces is
// the first field; one number is all parts of a vector. Enumerations are given by the member's name, colours as
// Palette.h says.
//
// A reference is one of:
//   "#Title", "#First/Title"   the nearest object of the name, or its component: below the holder, else further up
//   "coin", "Supply/Title"     other content, or an asset inside it, which is loaded along
//   "box"                      a short text that the asset's class reads (DataAsset::ReadText)
//   { "Length": 0.3 }          an asset of the field's class; { "Say": { ... } } for a derived class
//   left out                   the nearest object of the field's name below the holder, if one fits; null forbids that
namespace Engine {

struct AddressType;

// Where a file names content that is not loaded along.
struct NamedAddress {
  std::string Key;
  const AddressType* Type;
  std::string Place;
};

// What one file holds.
struct Content {
  std::vector<std::unique_ptr<Object>> Objects;    // the roots of a scene, or a template
  std::vector<std::unique_ptr<DataAsset>> Assets;  // the file's own comes first, then those inside it
  std::vector<NamedAddress> Addresses;

  // The asset or template itself; null for a scene of several roots.
  Entity* Main() const;
  // An asset inside the main one, or null.
  DataAsset* FindInside(std::string_view name) const;
};

// Gives the content of a key, read when it has to be; null when there is none. The class, where there is one, is what a
// short text or a file of bytes is made into.
using ContentSource = std::function<Entity*(std::string_view key, const Class* wanted)>;

// Fills in the content of a file that lies at the place. Everything that the file describes is there before the first
// other content is asked for, so that two files may refer to each other. Mistakes are logged with their places, and
// what is wrong is left out.
//
// For a file that another one asked for, the fields of components follow when that one is read.
void ReadContent(nlohmann::ordered_json json, std::string place, std::string name, Content& content,
                 ContentSource find);

// A component of a class that the program doesn't have is an error. A tool that shows the game's content without the
// game's code points this to a set: such components are then left out, and their classes are noted there.
inline std::set<std::string>* ClassesLeftOut = nullptr;

}  // namespace Engine
