#pragma once

#include "Orvane.Framework/Network.Client/NetworkPeer.h"

// What a numbered message is answered with.
namespace LocalServer::Replies {

// These two use up the message's number.
inline Framework::Reply Ok() {
  return Framework::Right(Framework::StringValue("ok"));
}
inline Framework::Reply Error() {
  return Framework::Left(Framework::StringValue("error"));
}
// It was run before, and not refused.
inline Framework::Reply Duplicate() {
  return Framework::Left(Framework::StringValue("duplicate"));
}
// It was not run, and the client keeps it.
inline Framework::Reply OutOfSync() {
  return Framework::Left(Framework::StringValue("out_of_sync"));
}
// The same, for the server can't write to its disk.
inline Framework::Reply NotStored() {
  return Framework::Left(Framework::StringValue("not_stored"));
}
// The same, for the client has loaded another configuration, in which the message's places mean other things.
inline Framework::Reply OtherConfiguration() {
  return Framework::Left(Framework::StringValue("other_configuration"));
}

}  // namespace LocalServer::Replies
