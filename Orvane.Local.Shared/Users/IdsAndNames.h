#pragma once

#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// The number by which other players can find the player. It is 0 until the server has given them a number.
struct PublicId : LongData {
  static constexpr NumberPrimitiveSerializer<std::int64_t> Serializer{0, MaxLong};

  PublicId() : LongData(0, MaxLong) {}
  PublicId(CompositeData& record, const char* key) : LongData(record, key, 0, MaxLong) {}
};

template <std::int32_t MaxLength>
struct ShortText : StringData {
  ShortText() : StringData(MaxLength) {}
  ShortText(CompositeData& record, const char* key) : StringData(record, key, MaxLength) {}
};
using PrivateId = ShortText<36>;  // an id that the server gives, for example to clans
using UserName = ShortText<15>;
using UserAvatar = ShortText<256>;  // the id of the picture
using ClanName = ShortText<15>;
using ClanTag = ShortText<3>;

}  // namespace Zendrik::Shared
