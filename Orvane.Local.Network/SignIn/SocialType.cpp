#include "Orvane.Local.Network/SignIn/SocialType.h"

#include <algorithm>

namespace Network {
namespace {

struct Entry {
  SocialType Type;
  std::string_view Id, BindingId, ConnectionRewardTitle;
};

// These rows must be in the order of the enumeration, because a type's number is used as its index here.
constexpr Entry Types[] = {
    {SocialType::Unknown, "unknown", "", ""},
    {SocialType::Guest, "guest", "", ""},
    {SocialType::Test, "test", "test", ""},
    {SocialType::GameCenter, "gc", "game_center", "timeline_event_reward"},
    {SocialType::GooglePlay, "gp", "gpgs_v1", "timeline_event_reward"},
    {SocialType::Facebook, "fb", "facebook", "timeline_event_reward"},
    {SocialType::OrvaneId, "orvane", "orvane_id", "timeline_event_reward"},
};

const Entry& Find(SocialType type) {
  return Types[static_cast<std::size_t>(type)];
}
// `name` says which of a type's two names the text is: &Entry::Id or &Entry::BindingId.
SocialType Find(std::string_view Entry::* name, std::string_view text) {
  const Entry* found = std::ranges::find(Types, text, name);
  return found == std::end(Types) ? SocialType::Unknown : found->Type;
}

}  // namespace

std::string_view IdOf(SocialType type) {
  return Find(type).Id;
}
std::string_view BindingIdOf(SocialType type) {
  return Find(type).BindingId;
}
std::string_view ConnectionRewardTitleOf(SocialType type) {
  return Find(type).ConnectionRewardTitle;
}

SocialType SocialTypeFromId(std::string_view id) {
  return Find(&Entry::Id, id);
}
SocialType SocialTypeFromBindingId(std::string_view id) {
  return Find(&Entry::BindingId, id);
}

}  // namespace Network
