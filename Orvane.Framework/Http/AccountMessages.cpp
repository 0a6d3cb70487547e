#include "Orvane.Framework/Http/AccountMessages.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <typeinfo>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonFieldWriter.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Framework::Http {
namespace {

// `Written` keeps the order of the record's fields. `Json` doesn't, but finds a member faster, and is used for reading.
using Written = JsonFieldWriter::Json;
using Json = nlohmann::json;

template <class T>
Written Write(const T& message) {
  return JsonFieldWriter().Write(FieldTypeOf<T>::Type, &message);
}
// The last member, "social", tells the service which record this is.
Written Write(const AuthorizationInfo& info) {
  return std::visit(
      [](const auto& credential) {
        Written json = Write(credential);
        json["social"] = credential.Social;
        return json;
      },
      info);
}
Written Write(const FullAuthorizationInfo& info) {
  return {{"authorization_info", Write(info.AuthorizationInfo)}, {"metadata", info.Metadata}};
}

template <class T>
bool TryReadNumber(const Json& json, T min, T max, void* value) {
  // The JSON library has two types of whole numbers: unsigned ones from 0 on, and integers for those below 0. `min` is
  // never above 0, so a number of each type can break only one of the bounds.
  bool isInRange = false;
  if (json.is_number_unsigned()) {
    isInRange = std::cmp_less_equal(json.get<std::uint64_t>(), max);
  } else if (json.is_number_integer()) {
    isInRange = std::cmp_greater_equal(json.get<std::int64_t>(), min);
  }
  if (isInRange) StoreValue(value, json.get<T>());
  return isInRange;
}

bool TryReadValue(const Json& json, FieldKind kind, void* value) {
  constexpr std::int32_t highestPort = 65535;
  switch (kind) {
    case FieldKind::Text:
      if (json.is_string()) *static_cast<std::string*>(value) = json.get_ref<const std::string&>();
      return json.is_string() || json.is_null();  // null leaves the text empty
    case FieldKind::OptionalText:
      if (json.is_string()) *static_cast<std::optional<std::string>*>(value) = json.get_ref<const std::string&>();
      return json.is_string() || json.is_null();
    case FieldKind::Int:  // the only number of this type is the game server's port
      return TryReadNumber<std::int32_t>(json, 0, highestPort, value);
    case FieldKind::Long:
      return TryReadNumber(json, std::numeric_limits<std::int64_t>::min(), std::numeric_limits<std::int64_t>::max(),
                           value);
    default:
      throw NotSupportedError();
  }
}

bool TryReadFields(const Json& json, const FieldList& fields, void* record) {
  if (!json.is_object()) return false;
  for (const Field& field : fields) {
    const auto member = json.find(field.Name);
    if (member == json.end()) return false;
    if (!TryReadValue(*member, field.Type->Kind, field.In(record))) return false;
  }
  return true;
}

template <class T>
bool TryRead(const Json& json, T& message) {
  return TryReadFields(json, FieldsOf<T>(), &message);
}
template <class T>
bool TryRead(const Json& json, std::vector<T>& list) {
  if (!json.is_array()) return false;
  for (const Json& item : json) {
    if (!TryRead(item, list.emplace_back())) return false;
  }
  return true;
}

// There is one record for each way to sign in, and `social` says which one the JSON is for. Tries all of them,
// beginning with the index `Kind`.
template <std::size_t Kind = 0>
bool TryReadKind(const Json& json, const Json& social, AuthorizationInfo& info) {
  if constexpr (Kind == std::variant_size_v<AuthorizationInfo>) {
    return false;
  } else {
    auto& credential = info.emplace<Kind>();
    const bool isRead = social == credential.Social && TryRead(json, credential);
    return isRead || TryReadKind<Kind + 1>(json, social, info);
  }
}
bool TryRead(const Json& json, AuthorizationInfo& info) {
  const bool hasKind = json.is_object() && json.contains("social");
  return hasKind && TryReadKind(json, json["social"], info);
}
bool TryRead(const Json& json, FullAuthorizationInfo& info) {
  const bool isComplete = json.is_object() && json.contains("authorization_info") && json.contains("metadata");
  return isComplete && TryRead(json["authorization_info"], info.AuthorizationInfo) &&
         TryReadValue(json["metadata"], FieldKind::Text, &info.Metadata);
}

}  // namespace

std::string Print(const AuthorizationInfo& info) {
  return std::visit(
      [](const auto& credential) {
        return fmt::format("{} {{ Social = {} }}", TypeName(typeid(credential)), credential.Social);
      },
      info);
}

// Returns the texts that must not appear in logs: every text of the record, except the one that names the way to sign
// in.
std::vector<std::string> SecretsOf(const AuthorizationInfo& info) {
  std::vector<std::string> secrets;
  const Written json = Write(info);
  for (const auto& [name, value] : json.items()) {
    if (value.is_string() && name != "social") secrets.push_back(value);
  }
  return secrets;
}

template <class T>
std::string WriteMessage(const T& message) {
  // Broken parts of a text are replaced, because the library would throw an error.
  constexpr int withoutNewLines = -1;
  return Write(message).dump(withoutNewLines, ' ', /*ensure_ascii=*/false, Written::error_handler_t::replace);
}

template <class T>
std::optional<T> ReadMessage(std::string_view json) {
  // If the JSON itself is broken, `parsed` is a value from which no message can be read.
  const Json parsed = Json::parse(json, /*callback=*/nullptr, /*allow_exceptions=*/false);
  std::optional<T> message(std::in_place);
  if (!TryRead(parsed, *message)) message.reset();
  return message;
}

#define MESSAGE(T)                             \
  template std::string WriteMessage(const T&); \
  template std::optional<T> ReadMessage(std::string_view)
MESSAGE(TokenResponse);
MESSAGE(GameResponse);
MESSAGE(std::vector<BindingsResponseElement>);
MESSAGE(ErrorResponse);
MESSAGE(AuthorizationInfo);
MESSAGE(FullAuthorizationInfo);
#undef MESSAGE

}  // namespace Framework::Http
