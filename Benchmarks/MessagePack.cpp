/*
 * Times how fast the framework's decoder and msgpack-c turn the same bytes into a tree. Three
 * functions each write a message through Reply, and Compare keeps it and registers a pair of
 * benchmarks that read it later. This happens while the constant at the end is initialised, not in
 * a main function. The counts given to Map and List have to match the values written after them,
 * for Reply doesn't check them.
 */
#include <benchmark/benchmark.h>

#include <cstdint>
#include <list>
#include <msgpack.hpp>
#include <span>
#include <string>

#include "Orvane.Framework/MessagePack/MessagePackDecoder.h"

// Decoding what the game server answers into a tree that holds all of it: an acknowledgement, a page of a leaderboard
// and the whole state of a player.
namespace {

// The object is its own buffer: the base is constructed before the packer, which keeps a reference
// to it. A Reply therefore has to stay where it was made.
class Reply : private msgpack::sbuffer {
 public:
  // Writes just the header. A count of 3 has to be followed by three keys and three values, six
  // items in all; a nested map or list is one of them.
  Reply& Map(std::uint32_t count) {
    _packer.pack_map(count);
    return *this;
  }
  Reply& List(std::uint32_t count) {
    _packer.pack_array(count);
    return *this;
  }
  template <class T>
  Reply& operator<<(const T& value) {
    _packer.pack(value);
    return *this;
  }

  const char* Data() const { return data(); }
  std::size_t Size() const { return size(); }

 private:
  msgpack::packer<msgpack::sbuffer> _packer{static_cast<msgpack::sbuffer&>(*this)};
};

void Acknowledgement(Reply& reply) {
  reply.Map(3) << "status" << "ok" << "id" << 48213 << "ts" << 1766731200123;
}

void Leaderboard(Reply& reply) {
  reply.Map(2) << "season" << 14 << "players";
  reply.List(50);
  for (int i = 0; i < 50; ++i) {
    // The plus binds tighter than the shift, so the strings are joined before they are packed. The
    // player with i = 1 gets an id that ends in 10007919.
    reply.Map(7) << "id" << "5f0c2a7e" + std::to_string(10000000 + 7919 * i) << "name" << "Player " + std::to_string(i);
    // The comparison needs its parentheses, as a shift binds tighter than ==.
    reply << "level" << 3 * i << "score" << 1250000 - 8191 * i << "online" << (i % 3 == 0) << "clan"
          << msgpack::type::nil_t();
    reply << "avatar";
    reply.Map(3) << "icon" << "avatar_bear" << "frame" << i % 12 << "color" << 0.25 * i;
  }
}

// Writes 40 sections of 60 entries, 2,400 in all, with six fields each. Section 2 holds entry_200
// to entry_259; the factor of 100 is above 60, so no name occurs twice.
void PlayerState(Reply& reply) {
  reply.Map(40);
  for (int section = 0; section < 40; ++section) {
    reply << "section_" + std::to_string(section);
    reply.Map(60);
    for (int entry = 0; entry < 60; ++entry) {
      reply << "entry_" + std::to_string(100 * section + entry);
      reply.Map(6) << "count" << 17 * entry << "updated_ts" << 1766731200123 + entry << "multiplier" << 1.5;
      reply << "is_opened" << true << "state" << "in_progress" << "steps";
      reply.List(5) << 1 << 20 << 300 << 4000 << -1;
    }
  }
}

void Compare(const std::string& name, void (*fill)(Reply&)) {
  // The benchmarks run after this function has returned and hold references to their reply. The
  // list is static for that reason, and it doesn't move its elements when another is added.
  static std::list<Reply> replies;
  const Reply& reply = replies.emplace_back();
  fill(replies.back());
  benchmark::RegisterBenchmark((name + "/ours").c_str(), [&reply](benchmark::State& state) {
    const std::span bytes(reinterpret_cast<const std::uint8_t*>(reply.Data()), reply.Size());
    for (auto _ : state) benchmark::DoNotOptimize(Framework::MessagePackDecoder::Decode(bytes));
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * reply.Size()));
  });
  benchmark::RegisterBenchmark((name + "/other").c_str(), [&reply](benchmark::State& state) {
    // The result is a temporary, so freeing the tree is part of the time, as it is on the other
    // side.
    for (auto _ : state) benchmark::DoNotOptimize(msgpack::unpack(reply.Data(), reply.Size()));
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * reply.Size()));
  });
}

const bool registered = [] {
  Compare("MessagePackDecodeSmall", Acknowledgement);
  Compare("MessagePackDecodeList", Leaderboard);
  Compare("MessagePackDecodeLarge", PlayerState);
  return true;
}();

}  // namespace
