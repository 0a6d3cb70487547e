/*
 * Turns a part of the session into text, so that NetworkSource::Dns gives "NetworkSource { Id =
 * Dns }".
 */
#include "Orvane.Local.Network/NetworkSource.h"

#include <fmt/format.h>

namespace Network {

std::string_view IdOf(NetworkSource source) {
  switch (source) {
    case NetworkSource::Auth:
      return "Auth";
    case NetworkSource::Dns:
      return "Dns";
    case NetworkSource::Host:
      return "Host";
    case NetworkSource::User:
      return "User";
  }
  // Reached only by a value that is none of the enumerators.
  return "";
}

std::string ToString(NetworkSource source) {
  return fmt::format("NetworkSource {{ Id = {0} }}", IdOf(source));
}

}  // namespace Network
