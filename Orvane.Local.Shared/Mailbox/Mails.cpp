#include "Orvane.Local.Shared/Mailbox/Mails.h"

#include "Orvane.Local.Shared/Serialization/BinaryDeserializer.h"

namespace Zendrik::Shared {

namespace {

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

const RewardPointer& RewardMailData::Reward() const {
  if (!_reward.has_value()) {
    const auto& bytes = RewardBytes.Value();
    _reward = bytes ? DecodeReward(*bytes) : nullptr;
  }
  return _reward.value();  // a null pointer if the mail has no gift
}

}  // namespace Zendrik::Shared
