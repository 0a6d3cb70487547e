#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Fields/Fields.h"
#include "Orvane.Framework/Fields/FunctionRef.h"

namespace Framework {

struct ListType;
struct MapType;
struct ObjectType;
struct Variant;
struct VariantList;

// The text may contain comments. Throws a FormatError that says where the mistake is, also if a key stands twice.
nlohmann::ordered_json ParseJson(std::string_view text);

// Fills the fields of a record (Fields.h) from JSON that was written by people:
//
//   {
//     "icon": "dice",
//     "position": [0, 1.5, 0],          // a record; short for {"X": 0, "Y": 1.5, "Z": 0}
//     "limit": {"add": {"first": ...}}, // an object of the class "add", with its fields
//     "requirement": {"or": [...]},     // an object of the class "or"; the list is the value of its only field
//     "start": "now",                   // an object of the class "now", which needs no fields
//     "names": {"7": "seven"}           // a map
//   }
//
// The class of an object has to be named where a field can hold objects of several classes (Variants.h).
//
// In a map like "names", the keys are texts or numbers. A map with other keys is written as two lists, one with all
// keys and one with all values: [[key1, key2], [value1, value2]].
//
// A mistake doesn't stop the reader, so the author learns of all mistakes at once. Each entry of Problems() begins with
// the place of the mistake: "/counters/energy/limit: expected ...".
class JsonFieldReader {
 public:
  using Json = nlohmann::ordered_json;

  // Says what happens to a field that the JSON leaves out. If the field has a default in its DeclareFields, it always
  // gets that. Otherwise:
  // - Keep: the field keeps the value that it has.
  // - Report: it is a mistake, except for lists and maps.
  // - Ignore: the field keeps its value, and unknown fields in the JSON are no mistake either. This is for files that
  //   another version of the program may have written.
  enum class Gaps { Keep, Report, Ignore };

  explicit JsonFieldReader(Gaps gaps) : _gaps(gaps) {}
  virtual ~JsonFieldReader() = default;

  template <class T>
  void Read(const Json& json, T& value) {
    Read(json, FieldTypeOf<T>::Type, &value);
  }
  // Calls itself for everything inside the value. A derived class can override it to allow shorter forms.
  virtual void Read(const Json& json, const FieldType& type, void* value);

  const std::vector<std::string>& Problems() const { return _problems; }

 protected:
  // Reads a value whose type only the derived class knows, such as a reference to an object of the game.
  virtual void ReadCustom(const Json& json, const FieldType& type, void* value);
  // Lets a derived class allow a short form for an object of one of several classes, such as 5 instead of {"long": 5}.
  // Returns the tag of the class, here "long", if the JSON is the value of that class's only field. Returns an empty
  // text if the JSON is not a short form.
  virtual std::string_view ShortFormTag(const Json&, const VariantList&) const { return {}; }
  // Puts the current place before the problem.
  void Report(std::string_view problem);
  const std::string& Place() const { return _place; }  // in the JSON, such as "/counters/energy"
  // While `call` runs, `step` is added to the current place: "/counters" becomes "/counters/energy".
  void WithErrorPlace(std::string_view step, FunctionRef<void()> call);
  void ReadAt(std::string_view step, const Json& json, const FieldType& type, void* value);

 private:
  void ReadFields(const Json& json, const FieldList& fields, void* record);
  void ReportUnknownFields(const Json& json, const FieldList& fields);
  void FillMissingField(const Field& field, void* record);
  void ReadObject(const Json& json, const ObjectType& type, void* value);
  void ReadVariant(const Json& body, const Variant& variant, void* value);
  void ReadList(const Json& json, const ListType& type, void* value);
  void ReadMap(const Json& json, const MapType& type, void* value);
  void ReadEntry(const MapType& type, void* map, std::string_view keyPlace, const Json& key, std::string_view itemPlace,
                 const Json& item);

  Gaps _gaps;
  std::string _place;
  std::vector<std::string> _problems;
};

}  // namespace Framework
