#include "Orvane.Local.Network/Errors/NetworkErrorsModel.h"

#include <fmt/format.h>

#include <algorithm>

namespace Network {
namespace {

// The list keeps only this many errors, and forgets the oldest ones first. Otherwise, a service that answers with a new
// error text each time could fill the memory.
constexpr std::size_t MaxErrors = 100;

// The host could not send or receive packets. This leaves out the case that it could not be started, or has crashed.
bool CouldNotTransfer(const NetworkError& error) {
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
  // If the host could not send or receive packets, it is started again. So that is only worth a warning.
  if (CouldNotTransfer(error)) {
    _logger.Warning(text);
  } else {
    _logger.Error(text);
  }
  return true;
}

// This part of the session works again.
bool NetworkErrorsModel::Remove(NetworkSource source) {
  const std::size_t removed = std::erase_if(_errors, [&](const NetworkError& error) {
    // This kind of error stays in the list. So if it comes again, Add finds it there, and doesn't report it as new.
    if (error.Source != source || CouldNotTransfer(error)) return false;
    _logger.Debug(fmt::format("network error was removed = {0}", error.ToString()));
    return true;
  });
  return removed > 0;
}

}  // namespace Network
