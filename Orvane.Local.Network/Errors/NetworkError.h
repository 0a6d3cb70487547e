/*
 * Describes a failure as a plain value: its kind, the part of the session it belongs to, and a
 * text with details. The nested structs hold no data and only group the functions that build such
 * values. NetworkErrorsModel compares whole values to find duplicates, and goes by the source when
 * it removes errors.
 */
#pragma once

#include <string>
#include <string_view>

#include "Orvane.Local.Network/NetworkSource.h"

namespace Network {

// An error in the session that may pass by itself, such as a failed connection. There is a function for each kind:
//
//   errors.Add(NetworkError::Peer::ConnectFailed(NetworkSource::User, "0"));
struct NetworkError {
  // This only views its text, so the text must outlive every copy of the error. The functions
  // below pass string literals, which last as long as the program.
  std::string_view Kind;
  NetworkSource Source;
  std::string Error;

  // Every field counts: ConnectFailed for User with reason "0" and with reason "1" are different
  // errors, so NetworkErrorsModel::Add keeps both.
  bool operator==(const NetworkError&) const = default;
  // Returns a text such as "ConnectFailed { Source = NetworkSource { Id = User }, Error = 0 }".
  std::string ToString() const;

  struct Dns {
    static NetworkError NoResponse(std::string error) { return {"NoResponse", NetworkSource::Dns, std::move(error)}; }
    static NetworkError NoAddresses(std::string found) { return {"NoAddresses", NetworkSource::Dns, std::move(found)}; }
  };
  struct Peer {
    static NetworkError ConnectFailed(NetworkSource source, std::string reason) {
      return {"ConnectFailed", source, std::move(reason)};
    }
    static NetworkError AlreadyConnected(NetworkSource source) {
      return {"AlreadyConnected", source, "already_connected"};
    }
    static NetworkError InvalidToken(NetworkSource source) {
      return {"InvalidToken", source, "the session token was refused as invalid"};
    }
    static NetworkError AuthorizationError(NetworkSource source) {
      return {"AuthorizationError", source, "authorization_error"};
    }
    static NetworkError DisconnectOnAuthorize(NetworkSource source) {
      return {"DisconnectOnAuthorize", source, "disconnect"};
    }
    static NetworkError GameError(NetworkSource source, std::string error) {
      return {"GameError", source, std::move(error)};
    }
    static NetworkError GameInvalidData(NetworkSource source) {
      return {"GameInvalidData", source, "invalid_game_data"};
    }
  };
  struct Host {
    static NetworkError NotStarted() { return {"NotStarted", NetworkSource::Host, {}}; }
    // The text must stay the same each time, because NetworkErrorsModel recognizes this error by
    // comparing it with a newly built one.
    static NetworkError ErrorPacket() { return {"ErrorPacket", NetworkSource::Host, {}}; }
    static NetworkError ExceptionPacket(std::string message) {
      return {"ExceptionPacket", NetworkSource::Host, std::move(message)};
    }
  };
};

}  // namespace Network
