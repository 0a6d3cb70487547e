#include "Orvane.Local.Network/Errors/NetworkErrorsModel.h"

#include <fmt/format.h>

#include <algorithm>

namespace Network {
namespace {

// A service may put something new into every answer: then the oldest are forgotten.
constexpr std::size_t MaxErrors = 100;

// The one error that stays for good: a host that fails again and again is told of once.
bool IsLasting(const NetworkError& error) {
  return error == NetworkError::Host::ErrorPacket();
}

}  // namespace

bool NetworkErrorsModel::Add(const NetworkError& error) {
  _logger.Debug(fmt::format("NetworkError added to NetworkErrorsModel, type: {0}", error.Kind));
  if (std::ranges::find(_errors, error) != _errors.end()) {
    _logger.Warning(fmt::format("Duplicate network error received: {0}", error.ToString()));
    return false;
  }
  if (_errors.size() == MaxErrors) _errors.erase(_errors.begin());
  _errors.push_back(error);
  const std::string text = fmt::format("Network error received: {0}", error.ToString());
  if (IsLasting(error)) {
    _logger.Warning(text);
  } else {
    _logger.Error(text);
  }
  return true;
}

bool NetworkErrorsModel::Remove(NetworkSource source) {
  return std::erase_if(_errors, [&](const NetworkError& error) {
           if (error.Source != source || IsLasting(error)) return false;
           _logger.Debug(fmt::format("network error was removed = {0}", error.ToString()));
           return true;
         }) > 0;
}

}  // namespace Network
