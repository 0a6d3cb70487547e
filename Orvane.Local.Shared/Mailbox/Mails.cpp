#include "Orvane.Local.Shared/Mailbox/Mails.h"

#include "Orvane.Local.Shared/Serialization/BinaryDeserializer.h"

namespace Zendrik::Shared {

namespace {

// Reads a reward from the binary format of the configuration. Returns null if the bytes don't contain one, or if this
// version of the game doesn't know its kind.
RewardPointer DecodeReward(const Framework::Bytes& bytes) {
  Framework::BinaryReadStream stream(bytes);
  RewardPointer reward;
  try {
    const bool isRead = Serialization::TryDeserialize(stream, reward);
    return isRead ? reward : nullptr;
  } catch (const Framework::ArgumentError&) {
    return nullptr;  // an unknown kind
  }
}

}  // namespace

// Returns the gift in this mail, or null if there is none. It is read from RewardBytes at the first call, and then kept
// in _reward.
const RewardPointer& RewardMailData::Reward() const {
  if (!_reward) {
    const auto& bytes = RewardBytes.Value();
    _reward = bytes ? DecodeReward(*bytes) : nullptr;
  }
  return *_reward;
}

}  // namespace Zendrik::Shared
