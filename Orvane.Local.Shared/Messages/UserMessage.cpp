/*
 * Compares and prints messages through their encoded or written form, without naming single
 * fields.
 */
#include "Orvane.Local.Shared/Messages/UserMessage.h"

#include <typeinfo>

#include "Orvane.Local.Shared/Replication/OrderedValue.h"

namespace Zendrik::Shared {

bool UserMessage::operator==(const UserMessage& other) const {
  if (this == &other) return true;
  // Messages of different kinds are never equal, even if their fields match.
  if (typeid(*this) != typeid(other)) return false;
  Framework::MessageEncoder encoder;
  return encoder.Encode(*this) == encoder.Encode(other);
}

std::string UserMessage::ToString() const {
  return WriteOrderedValue(*this).ToString();
}

}  // namespace Zendrik::Shared
