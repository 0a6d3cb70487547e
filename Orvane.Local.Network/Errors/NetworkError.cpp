/*
 * Builds an error's text for the log, in which doubled braces print as single ones.
 */
#include "Orvane.Local.Network/Errors/NetworkError.h"

#include <fmt/format.h>

namespace Network {

std::string NetworkError::ToString() const {
  return fmt::format("{0} {{ Source = {1}, Error = {2} }}", Kind, Network::ToString(Source), Error);
}

}  // namespace Network
