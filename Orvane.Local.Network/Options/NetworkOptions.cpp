/*
 * Registers the two option classes with the engine, and lists their fields by name.
 */
#include "Orvane.Local.Network/Options/NetworkOptions.h"

#include "Engine/Classes/FieldTypes.h"

namespace Network {
namespace {

// No code refers to this object by name. It is here for what its construction does while static
// objects are initialized.
const Engine::Register<NetworkOptions, ReconnectionDialogOptions> classes;

}  // namespace

// Each string is separate from the member it stands for, so renaming a member doesn't change the
// field's name. A new option needs its own line here.
void NetworkOptions::DeclareFields(Framework::Fields<NetworkOptions> fields) {
  fields("RequestTryResendCount", &NetworkOptions::RequestTryResendCount);
  fields("RequestsQueueLimit", &NetworkOptions::RequestsQueueLimit);
  fields("ReconnectionTimeoutMs", &NetworkOptions::ReconnectionTimeoutMs);
  fields("HostTimeoutMs", &NetworkOptions::HostTimeoutMs);
  fields("PingTimeoutMs", &NetworkOptions::PingTimeoutMs);
  // These two are lists of message types.
  fields("ReconnectRequiredRequests", &NetworkOptions::ReconnectRequiredRequests);
  fields("ReloadRequiredRequests", &NetworkOptions::ReloadRequiredRequests);
}

void ReconnectionDialogOptions::DeclareFields(Framework::Fields<ReconnectionDialogOptions> fields) {
  fields("ReloadGameTimeoutSec", &ReconnectionDialogOptions::ReloadGameTimeoutSec);
}

}  // namespace Network
