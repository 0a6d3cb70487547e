#include "Orvane.Framework/Http/AccountMessages.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>
#include <tuple>
#include <typeinfo>
#include <utility>

#include "Orvane.Framework/Text/TypeName.h"

namespace Framework::Http {

namespace {

// Writing keeps the order of members; reading looks them up in a tree, which stays quick however many there are.
using Written = nlohmann::ordered_json;
using Read = nlohmann::json;

template <class T>
constexpr auto Members = nullptr;

template <class T, class Value>
struct Member {
  const char* Name;
  Value T::* Pointer;
};

template <>
constexpr auto Members<TokenResponse> = std::make_tuple(Member{"auth_token", &TokenResponse::AuthToken});
template <>
constexpr auto Members<GameResponse> =
    std::make_tuple(Member{"uid", &GameResponse::Uid}, Member{"token", &GameResponse::Token},
                    Member{"host", &GameResponse::Host}, Member{"port", &GameResponse::Port});
template <>
constexpr auto Members<BindingsResponseElement> = std::make_tuple(
    Member{"social_id", &BindingsResponseElement::SocialId}, Member{"social", &BindingsResponseElement::Social},
    Member{"metadata", &BindingsResponseElement::Metadata});
template <>
constexpr auto Members<ErrorResponse> = std::make_tuple(Member{"message", &ErrorResponse::Message});
template <>
constexpr auto Members<FullAuthorizationInfo> =
    std::make_tuple(Member{"authorization_info", &FullAuthorizationInfo::AuthorizationInfo},
                    Member{"metadata", &FullAuthorizationInfo::Metadata});

template <>
constexpr auto Members<AppleSignInAuthorizationInfo> =
    std::make_tuple(Member{"jwt", &AppleSignInAuthorizationInfo::Jwt});
template <>
constexpr auto Members<OrvaneIdAuthorizationInfo> = std::make_tuple(Member{"jwt", &OrvaneIdAuthorizationInfo::Jwt});
template <>
constexpr auto Members<TestAuthorizationInfo> = std::make_tuple(Member{"uid", &TestAuthorizationInfo::Uid});
template <>
constexpr auto Members<ErrorAuthorizationInfo> = std::make_tuple(Member{"uid", &ErrorAuthorizationInfo::Uid});
template <>
constexpr auto Members<FacebookAuthorizationInfo> =
    std::make_tuple(Member{"access_token", &FacebookAuthorizationInfo::Token});
template <>
constexpr auto Members<SteamAuthorizationInfo> = std::make_tuple(Member{"ticket", &SteamAuthorizationInfo::Ticket});
template <>
constexpr auto Members<GpgsAuthorizationInfo> = std::make_tuple(Member{"jwt", &GpgsAuthorizationInfo::Jwt});
template <>
constexpr auto Members<GameCenterAuthorizationInfo> = std::make_tuple(
    Member{"public_key_url", &GameCenterAuthorizationInfo::PublicKeyUrl},
    Member{"salt", &GameCenterAuthorizationInfo::Salt}, Member{"signature", &GameCenterAuthorizationInfo::Signature},
    Member{"timestamp", &GameCenterAuthorizationInfo::Timestamp}, Member{"uid", &GameCenterAuthorizationInfo::Uid});

Written Write(std::int64_t number) {
  return number;
}
Written Write(const std::string& text) {
  return text;
}
Written Write(const std::optional<std::string>& text) {
  return text ? Written(*text) : Written(nullptr);
}
Written Write(std::monostate) {
  return nullptr;
}
Written Write(const AuthorizationInfo& info);

template <class T>
  requires(!std::is_null_pointer_v<decltype(Members<T>)>)
Written Write(const T& message) {
  Written object = Written::object();
  std::apply([&](auto... member) { ((object[member.Name] = Write(message.*member.Pointer)), ...); }, Members<T>);
  return object;
}
Written Write(const AuthorizationInfo& info) {
  return std::visit(
      [](const auto& credential) {
        Written object = Write(credential);
        object["social"] = credential.Social;
        return object;
      },
      info);
}
template <class T>
Written Write(const std::vector<T>& list) {
  Written array = Written::array();
  for (const T& element : list) array.push_back(Write(element));
  return array;
}

template <std::integral T>
bool TryRead(const Read& json, T& value) {
  if (!json.is_number_integer()) return false;
  if (json.is_number_unsigned()) {
    const auto number = json.get<std::uint64_t>();
    value = static_cast<T>(number);
    return std::in_range<T>(number);
  }
  const auto number = json.get<std::int64_t>();
  value = static_cast<T>(number);
  return std::in_range<T>(number);
}
bool TryRead(const Read& json, std::string& text) {
  if (json.is_string()) text = json.get_ref<const std::string&>();
  return json.is_string() || json.is_null();
}
bool TryRead(const Read& json, std::optional<std::string>& text) {
  return json.is_null() || TryRead(json, text.emplace());
}
bool TryRead(const Read& json, std::monostate) {
  return json.is_null();
}

bool TryRead(const Read& json, AuthorizationInfo& info);

template <class T>
  requires(!std::is_null_pointer_v<decltype(Members<T>)>)
bool TryRead(const Read& json, T& message) {
  if (!json.is_object()) return false;
  const auto read = [&](auto member) {
    const auto found = json.find(member.Name);
    return found != json.end() && TryRead(*found, message.*member.Pointer);
  };
  return std::apply([&](auto... member) { return (read(member) && ...); }, Members<T>);
}
template <class T>
bool TryRead(const Read& json, std::vector<T>& list) {
  if (!json.is_array()) return false;
  for (const Read& element : json) {
    if (!TryRead(element, list.emplace_back())) return false;
  }
  return true;
}
template <std::size_t Kind = 0>
bool TryReadKind(const Read& json, std::string_view social, AuthorizationInfo& info) {
  if constexpr (Kind == std::variant_size_v<AuthorizationInfo>) {
    return false;
  } else {
    auto& credential = info.emplace<Kind>();
    return (credential.Social == social && TryRead(json, credential)) || TryReadKind<Kind + 1>(json, social, info);
  }
}
bool TryRead(const Read& json, AuthorizationInfo& info) {
  std::string social;
  return json.is_object() && json.contains("social") && TryRead(json["social"], social) &&
         TryReadKind(json, social, info);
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
std::string ToJson(const T& message) {
  return Write(message).dump(-1, ' ', false, Written::error_handler_t::replace);
}

template <class T>
std::optional<T> FromJson(std::string_view json) {
  std::optional<T> message(std::in_place);
  if (!TryRead(Read::parse(json, nullptr, false), *message)) message.reset();
  return message;
}

#define MESSAGE(T)                       \
  template std::string ToJson(const T&); \
  template std::optional<T> FromJson(std::string_view)
MESSAGE(TokenResponse);
MESSAGE(GameResponse);
MESSAGE(std::vector<BindingsResponseElement>);
MESSAGE(ErrorResponse);
MESSAGE(AuthorizationInfo);
MESSAGE(FullAuthorizationInfo);
#undef MESSAGE

}  // namespace Framework::Http
