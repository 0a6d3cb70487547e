#pragma once

#include <functional>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Engine/Objects/Object.h"

// Authored content is text made for people:
//
//   a data asset    { "Biome": { "NameTerm": "forest", "Icon": "tree" } }
//   a template      { "name": "Row", "position": [0, 10, 0],
//                     "Text": { "Text": "3 of 5" },                    // components stand under their class
//                     "Button": { "Label": "#Title" },                 // refers to an object below, or its component
//                     "children": [ { "name": "Title", "active": false, "Text": {} } ] }
//   a scene         [ { ... }, { "template": "Row", "name": "First",   // as in the template, except for what follows
//                     "parts": { "Title": { "active": true } } } ]
//
// An object has a name, active (true), layer ("Default"), position, rotation (in degrees) and scale; several components
// of one class stand in a list. Within a template made from another, "parts" names what is below; a part or a component
// that is null is left out. References name an object by "#" and its name, followed by the names of children where the
// name alone is not unique: "#First/Title". Without "#" they name other content, which is loaded along: "coin", or
// "Supply/Title" for an asset inside another. Enumerations are given by the member's name. Fields that the text leaves
// out keep the value that the constructor gave them.
namespace Engine {

// What one file holds.
struct Content {
  std::vector<std::unique_ptr<Object>> Objects;    // the roots of a scene, or a template
  std::vector<std::unique_ptr<DataAsset>> Assets;  // the file's own comes first, then those inside it

  // The asset or template itself; null for a scene of several roots.
  Entity* Main() const;
  // An asset inside the main one, or null.
  DataAsset* FindInside(std::string_view name) const;
};

// Gives the content of a key, read when it has to be; null when there is none.
using ContentSource = std::function<Entity*(std::string_view key)>;

// Fills in the content of a file that lies at the place. Everything that the file describes is there before the first
// other content is asked for, so that two files may refer to each other. Mistakes are logged with their places, and
// what is wrong is left out.
//
// For a file that another one asked for, the fields of components follow when that one is read.
void ReadContent(nlohmann::ordered_json json, std::string place, std::string name, Content& content,
                 ContentSource find);

}  // namespace Engine
