#pragma once

#include "Orvane.Framework/Network.Client/NetworkPeer.h"

// The server's replies to a client's numbered message. The server runs messages in the order of their numbers, and each
// number once.
namespace LocalServer::Replies {

// The message was run. The server now expects the next number.
inline Framework::Reply Ok() {
  return Framework::Right(Framework::StringValue("ok"));
}
// The message was refused, and has changed nothing. The server now expects the next number.
inline Framework::Reply Error() {
  return Framework::Left(Framework::StringValue("error"));
}
// A message with this number was run before, and not refused.
inline Framework::Reply Duplicate() {
  return Framework::Left(Framework::StringValue("duplicate"));
}
// The message was not run because its number is too high or can't be read, for example. The client keeps the message.
inline Framework::Reply OutOfSync() {
  return Framework::Left(Framework::StringValue("out_of_sync"));
}
// The message was not run because the server can't write to its disk. The client keeps the message.
inline Framework::Reply NotStored() {
  return Framework::Left(Framework::StringValue("not_stored"));
}
// The message was not run because the client has loaded another configuration than the server, which would
// misunderstand the message. The client keeps the message.
inline Framework::Reply OtherConfiguration() {
  return Framework::Left(Framework::StringValue("other_configuration"));
}

}  // namespace LocalServer::Replies
