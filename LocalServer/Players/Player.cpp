#include "LocalServer/Players/Player.h"

#include <fmt/format.h>

#include <random>

#include "Engine/Log/Log.h"
#include "LocalGame/NewPlayer.h"
#include "LocalServer/MessagePackWriter.h"
#include "LocalServer/Players/MessageRules.h"
#include "LocalServer/Players/PlayerFile.h"
#include "LocalServer/Players/Replies.h"
#include "Orvane.Framework/MessagePack/MessagePackDecoder.h"
#include "Orvane.Local.Shared/Avatars/DefaultAvatars.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/DeveloperMessages.h"
#include "Orvane.Local.Shared/Messages/SessionMessages.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {
namespace {

using namespace Framework;
using namespace Zendrik::Shared;

constexpr std::int64_t FirstPublicId = 100'000;

// Accounts are called "player1", "player2" and so on.
std::int64_t NumberOfAccount(const std::string& uid) {
  return std::atoi(uid.c_str() + std::min(uid.size(), uid.find_first_of("0123456789")));
}

}  // namespace

Player::Player(const Surroundings& surroundings, std::string uid) : _surroundings(surroundings), _uid(std::move(uid)) {
  if (TryLoad()) {
    if (const std::string* const point = _surroundings.StartAt; point && !point->empty()) {
      Engine::Log::Message(
          fmt::format("{} has a game already, and goes on with it: \"{}\" is for new players.", _uid, *point));
    }
    return;
  }
  if (_surroundings.Files.Has(PlayerFileOf(_uid)))
    _surroundings.Files.PutAside(PlayerFileOf(_uid), "it holds no player");
  MakeNew();
  Store();
}

Player::~Player() {
  Replace(nullptr);
}

std::vector<Reply> Player::Answer(Messages messages) {
  const std::int64_t storedIndex = _nextIndex;
  std::vector<Reply> replies;
  std::vector<std::string> lines;
  std::vector<bool> hasThrown(messages.size());
  while (replies.size() < messages.size()) {
    const std::size_t position = replies.size();
    const UserMessage* message = messages[position].get();
    if (!message) {
      replies.push_back(Replies::Error());
    } else if (dynamic_cast<const ConnectionInitRequest*>(message)) {
      replies.push_back(Greet(*message));
    } else if (message->Index.Value() != _nextIndex) {
      replies.push_back(message->Index.Value() < _nextIndex ? Replies::Duplicate() : Replies::OutOfSync());
    } else {
      try {
        replies.push_back(hasThrown[position] ? Replies::Error() : Run(*message));
        ++_nextIndex;
        if (_surroundings.LogsMessages) {
          lines.push_back(fmt::format("{} {} {} {}", _uid, replies.back().IsRight() ? "ran" : "refused",
                                      message->Type(), message->ToString()));
        }
      } catch (const std::exception& error) {
        // It may have been half done: back to what is stored, and once more without it.
        Engine::Log::Error(fmt::format("{} of {} failed: {}", message->Type(), _uid, error.what()));
        if (!TryLoad()) throw;
        hasThrown[position] = true;
        replies.clear();
        lines.clear();
      }
    }
  }
  if (_nextIndex != storedIndex) Store();
  for (const std::string& line : lines) Engine::Log::Message(line);
  return replies;
}

Reply Player::Greet(const UserMessage& message) const {
  const auto& init = static_cast<const ConnectionInitRequest&>(message);
  if (init.DataVersion.Value() != IUser::DataVersion) return Replies::Error();
  if (init.MetadataVersion.Value() != _surroundings.Metadata.Version) return Replies::Error();
  return Right(ListValue({LongValue(_nextIndex), BoolValue(_surroundings.AllowsDeveloperMessages)}));
}

Reply Player::Run(const UserMessage& message) {
  if (dynamic_cast<const GetUserDataRequest*>(&message)) return Right(HandOverState());
  if (_surroundings.AllowsDeveloperMessages) {
    if (dynamic_cast<const CheatsClearDataRequest*>(&message)) {
      MakeNew();
      return Replies::Ok();
    }
    if (RunDeveloperMessage(*_state, message)) return Replies::Ok();
  }
  return RunMessage(*_state, message) ? Replies::Ok() : Replies::Error();
}

// The server then starts afresh from what it sends, as the client does, so that both go on from the same.
IValue Player::HandOverState() {
  _state->Time().CurrentTime.SetValue(Now());
  _state->ReadOnly().Statistics[UserStatisticDescription::Enum().LastConnected].SetValue(Now());
  IValue state = _state->WriteValue();
  if (!TryTake(state)) throw FormatError("The state can't be read back.");
  return state;
}

void Player::MakeNew() {
  auto state = std::make_unique<UserClientData>(_surroundings.Metadata);
  std::random_device device;
  Zendrik::LocalGame::SetUpNewPlayer(*state, _surroundings.Seed.value_or(std::uint64_t{device()} << 32 | device()),
                                     Now(), _surroundings.StartAt ? *_surroundings.StartAt : "board");

  const std::int64_t number = NumberOfAccount(_uid);
  state->PublicId().SetValue(FirstPublicId + number);
  state->Name().SetValue(fmt::format("Survivor {}", number % 1'000'000));
  state->Avatar().SetValue(std::string(DefaultAvatars[0]));
  const UserStatistics& statistics = UserStatisticDescription::Enum();
  state->ReadOnly().Statistics[statistics.CreatedTime].SetValue(Now());
  state->ReadOnly().Statistics[statistics.IsFirstCustomizeCompleted].SetValue(1);
  Replace(std::move(state));
}

void Player::Store() {
  const Bytes file =
      WriteMessagePack(DictionaryValue({{"next_index", LongValue(_nextIndex)}, {"state", _state->WriteValue()}}));
  _surroundings.Files.Write(PlayerFileOf(_uid), {reinterpret_cast<const char*>(file.data()), file.size()});
}

bool Player::TryLoad() {
  const std::optional<std::string> file = _surroundings.Files.Read(PlayerFileOf(_uid));
  if (!file) return false;
  try {
    const IValue stored = MessagePackDecoder::Decode(Bytes(file->begin(), file->end()));
    const std::int64_t nextIndex = stored["next_index"].AsLong();
    if (nextIndex < 0 || !stored["state"].IsDictionary() || !TryTake(stored["state"])) return false;
    _nextIndex = nextIndex;
    return true;
  } catch (const Error&) {
    return false;
  }
}

bool Player::TryTake(const IValue& value) {
  auto state = std::make_unique<UserClientData>(_surroundings.Metadata);
  if (!state->ReadValue(value)) return false;
  Replace(std::move(state));
  return true;
}

void Player::Replace(std::unique_ptr<UserClientData> state) {
  if (state) state->ActivateAll();
  if (_state) _state->DeactivateAll();
  _state = std::move(state);
}

std::int64_t Player::Now() const {
  return static_cast<std::int64_t>(_surroundings.Now.Get());
}

}  // namespace LocalServer
