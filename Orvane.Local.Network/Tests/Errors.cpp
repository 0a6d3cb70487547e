/*
 * Tests when NetworkErrorsModel takes an error as new, when it refuses one as a duplicate, and
 * what Remove forgets. The results of Add and Remove are checked together with the lines in
 * TestLog, which is cleared before each part whose lines matter.
 */
#include <gmock/gmock.h>

#include "Orvane.Local.Network/Errors/NetworkErrorsModel.h"
#include "Orvane.Local.Network/Tests/TestLog.h"

namespace Network {
namespace {

using Peer = NetworkError::Peer;

TEST(NetworkErrors, HoldsEachErrorOnceUntilItsSourceSucceeds) {
  TestLog log;
  NetworkErrorsModel errors(log);
  EXPECT_FALSE(errors.Remove(NetworkSource::User));
  EXPECT_TRUE(errors.Add(Peer::ConnectFailed(NetworkSource::User, "5")));
  // The text is part of what makes an error the same, so "5" and "6" are two errors.
  EXPECT_TRUE(errors.Add(Peer::ConnectFailed(NetworkSource::User, "6")));
  EXPECT_TRUE(errors.Add(Peer::AlreadyConnected(NetworkSource::User)));
  // Has the same text as AlreadyConnected but is another kind of error, so it isn't a duplicate.
  EXPECT_TRUE(errors.Add(Peer::GameError(NetworkSource::User, "already_connected")));
  EXPECT_TRUE(errors.Add(NetworkError::Host::NotStarted()));
  EXPECT_TRUE(errors.Add(NetworkError::Host::ErrorPacket()));
  log.Lines.clear();
  EXPECT_FALSE(errors.Add(Peer::AlreadyConnected(NetworkSource::User)));
  EXPECT_THAT(log.Lines, testing::ElementsAre("D: NetworkError added to NetworkErrorsModel, type: AlreadyConnected",
                                              "W: Duplicate network error received: AlreadyConnected { Source = "
                                              "NetworkSource { Id = User }, Error = already_connected }"));
  EXPECT_TRUE(errors.Remove(NetworkSource::User));
  EXPECT_TRUE(errors.Add(Peer::ConnectFailed(NetworkSource::User, "5")));

  // A host's error packet is told of once and for all.
  EXPECT_TRUE(errors.Remove(NetworkSource::Host));
  // NotStarted went with the first Remove, so nothing is left for this source.
  EXPECT_FALSE(errors.Remove(NetworkSource::Host));
  EXPECT_FALSE(errors.Add(NetworkError::Host::ErrorPacket()));

  // One text after the other doesn't fill the memory.
  for (int i = 0; i < 1000; ++i) errors.Add(Peer::GameError(NetworkSource::User, std::to_string(i)));
  // Only the lines of Remove are counted: after 1000 different texts there may be 100 at most.
  log.Lines.clear();
  errors.Remove(NetworkSource::User);
  EXPECT_LE(log.Lines.size(), 100u);
}

}  // namespace
}  // namespace Network
