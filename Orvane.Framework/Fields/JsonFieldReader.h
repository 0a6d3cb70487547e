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
struct VariantList;

// Comments are allowed, a key that stands twice in one object is not. Throws a FormatError that tells the place.
nlohmann::ordered_json ParseJson(std::string_view text);

// Fills records from authored JSON: {"icon": "dice", "limit": {"add": {"first": ..., "second": ...}}}. An owned record
// that may be of several classes stands under the tag of its class; the tag alone does when nothing has to be filled,
// and the value of an only field may follow it directly ({"or": [...]}). A small record may be a list of its first
// fields' values ([0, 1.5, 0]), and a map whose keys are no texts a pair of lists, keys and values.
//
// Reading goes on after a mistake, so that the author learns of all of them: each problem starts with its place
// ("/counters/energy/limit: ...").
class JsonFieldReader {
 public:
  using Json = nlohmann::ordered_json;

  // What a field means that the text leaves out and that has no default: it keeps its value, or it is a mistake (not
  // for lists and maps, which are then empty). In text of another version of the program, which is read with Ignore,
  // fields that are unknown are no mistake either.
  enum class Gaps { Keep, Report, Ignore };

  explicit JsonFieldReader(Gaps gaps) : _gaps(gaps) {}
  virtual ~JsonFieldReader() = default;

  template <class T>
  void Read(const Json& json, T& value) {
    Read(json, FieldTypeOf<T>::Type, &value);
  }
  // Every value passes through here, so a derived reader may know shorter forms.
  virtual void Read(const Json& json, const FieldType& type, void* value);

  const std::vector<std::string>& Problems() const { return _problems; }

 protected:
  // For the types that only a higher layer knows.
  virtual void ReadCustom(const Json& json, const FieldType& type, void* value);
  // For a family with short ways to write some of its kinds: the tag of the kind whose only field the text is, or none.
  virtual std::string_view ShortFormTag(const Json&, const VariantList&) const { return {}; }
  // Notes a problem at the current place.
  void Report(std::string_view problem);
  const std::string& Place() const { return _place; }
  // Runs the call one or more steps further into the text.
  void At(std::string_view step, FunctionRef<void()> call);
  void ReadAt(std::string_view step, const Json& json, const FieldType& type, void* value);

 private:
  void ReadFields(const Json& json, const FieldList& fields, void* record);
  void ReadObject(const Json& json, const ObjectType& type, void* value);
  void ReadList(const Json& json, const ListType& type, void* value);
  void ReadMap(const Json& json, const MapType& type, void* value);

  Gaps _gaps;
  std::string _place;
  std::vector<std::string> _problems;
};

}  // namespace Framework
