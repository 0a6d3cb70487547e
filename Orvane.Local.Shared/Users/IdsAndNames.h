#pragma once

#include "Orvane.Local.Shared/Replication/SharedData.h"

// By what players and clans are known.
namespace Zendrik::Shared {

// The number under which others find a player; 0 before the server has given one.
struct PublicId : LongData {
  static constexpr NumberPrimitiveSerializer<std::int64_t> Serializer{0, MaxLong};

  PublicId() : LongData(0, MaxLong) {}
  PublicId(CompositeData& record, const char* key) : LongData(record, key, 0, MaxLong) {}
};

// A text with a length of its own.
template <std::int32_t MaxLength>
struct ShortText : StringData {
  ShortText() : StringData(MaxLength) {}
  ShortText(CompositeData& record, const char* key) : StringData(record, key, MaxLength) {}
};
using PrivateId = ShortText<36>;  // given by the server, to clans among others
using UserName = ShortText<15>;
using UserAvatar = ShortText<256>;  // the id of the picture
using ClanName = ShortText<15>;
using ClanTag = ShortText<3>;

}  // namespace Zendrik::Shared
