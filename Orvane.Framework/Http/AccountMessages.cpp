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

// Writing keeps the order of members. Reading doesn't need it, and finds them quickly however many there are.
using Written = JsonFieldWriter::Json;
using Json = nlohmann::json;

template <class T>
Written Write(const T& message) {
  return JsonFieldWriter().Write(FieldTypeOf<T>::Type, &message);
}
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
  const bool fits = json.is_number_unsigned()
                        ? std::cmp_less_equal(json.get<std::uint64_t>(), max)
                        : json.is_number_integer() && std::cmp_greater_equal(json.get<std::int64_t>(), min);
  if (fits) StoreValue(value, json.get<T>());
  return fits;
}

bool TryReadValue(const Json& json, FieldKind kind, void* value) {
  switch (kind) {
    case FieldKind::Text:
      if (json.is_string()) *static_cast<std::string*>(value) = json.get_ref<const std::string&>();
      return json.is_string() || json.is_null();
    case FieldKind::OptionalText:
      if (json.is_string()) *static_cast<std::optional<std::string>*>(value) = json.get_ref<const std::string&>();
      return json.is_string() || json.is_null();
    case FieldKind::Int:  // a port
      return TryReadNumber<std::int32_t>(json, 0, 65535, value);
    case FieldKind::Long:
      return TryReadNumber(json, std::numeric_limits<std::int64_t>::min(), std::numeric_limits<std::int64_t>::max(),
                           value);
    default:
      throw NotSupportedError();
  }
}

bool TryReadFields(const Json& json, const FieldList& fields, void* record) {
  return json.is_object() && std::ranges::all_of(fields, [&](const Field& field) {
           const auto found = json.find(field.Name);
           return found != json.end() && TryReadValue(*found, field.Type->Kind, field.In(record));
         });
}

template <class T>
bool TryRead(const Json& json, T& message) {
  return TryReadFields(json, FieldsOf<T>(), &message);
}
template <class T>
bool TryRead(const Json& json, std::vector<T>& list) {
  return json.is_array() &&
         std::ranges::all_of(json, [&](const Json& item) { return TryRead(item, list.emplace_back()); });
}
template <std::size_t Kind = 0>
bool TryReadKind(const Json& json, const Json& social, AuthorizationInfo& info) {
  if constexpr (Kind == std::variant_size_v<AuthorizationInfo>) {
    return false;
  } else {
    auto& credential = info.emplace<Kind>();
    return (social == credential.Social && TryRead(json, credential)) || TryReadKind<Kind + 1>(json, social, info);
  }
}
bool TryRead(const Json& json, AuthorizationInfo& info) {
  return json.is_object() && json.contains("social") && TryReadKind(json, json["social"], info);
}
bool TryRead(const Json& json, FullAuthorizationInfo& info) {
  return json.is_object() && json.contains("authorization_info") && json.contains("metadata") &&
         TryRead(json["authorization_info"], info.AuthorizationInfo) &&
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
  return Write(message).dump(-1, ' ', false, Written::error_handler_t::replace);
}

template <class T>
std::optional<T> ReadMessage(std::string_view json) {
  std::optional<T> message(std::in_place);
  if (!TryRead(Json::parse(json, nullptr, false), *message)) message.reset();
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
