#include "Orvane.Local.Shared/Mailbox/Mails.h"

#include "Orvane.Local.Shared/Serialization/BinaryDeserializer.h"

namespace Zendrik::Shared {

namespace {

RewardPointer DecodeReward(const Framework::Bytes& bytes) {
  Framework::BinaryReadStream stream(bytes);
  RewardPointer reward;
  try {
    return Serialization::TryDeserialize(stream, reward) ? reward : nullptr;
  } catch (const Framework::ArgumentError&) {
    return nullptr;  // of a kind that this client doesn't know
  }
}

}  // namespace

const RewardPointer& RewardMailData::Reward() const {
  if (!_reward) _reward = RewardBytes.Value() ? DecodeReward(*RewardBytes.Value()) : nullptr;
  return *_reward;
}

}  // namespace Zendrik::Shared
