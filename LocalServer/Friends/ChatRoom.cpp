#include "LocalServer/Friends/ChatRoom.h"

#include <cctype>

#include "LocalServer/Friends/ChatPace.h"
#include "LocalServer/Friends/Profanity.h"
#include "LocalServer/MadeUpPlayers/MadeUpPlayers.h"
#include "Orvane.Framework/Text/Utf8.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

constexpr std::size_t MaxLines = 50;  // how many lines the server keeps, for players who come online later

// How long the chat has to be silent until a made-up player writes something, in milliseconds. This is shorter after a
// player's hello, and when somebody has just come online.
constexpr std::int64_t UsualSilence = 240'000;
constexpr std::int64_t SilenceAfterHello = 8'000;
constexpr std::int64_t SilenceAfterArrival = 20'000;

constexpr TranslatedLine AnswersToHello[] = {
    {"Hello! Good to hear a living voice.", "Hallo! Schön, eine lebende Stimme zu hören."},
    {"Hey there! How's the road?", "Hey! Wie läuft's auf der Straße?"},
    {"Hi! Pull up a crate and sit down.", "Hi! Nimm dir eine Kiste und setz dich."},
    {"Hello! Got any coffee?", "Hallo! Hast du Kaffee dabei?"},
    {"Hey! Still in one piece? Good.", "Hey! Noch alles dran? Sehr gut."},
    {"Hi! And greetings from my watchtower.", "Hi! Und Grüße von meinem Wachturm."},
    {"Hello! Careful, the zombies are awake as well.", "Hallo! Vorsicht, die Zombies sind auch schon wach."},
};

// Returns whether the line begins with a greeting, such as "Hey, everybody!".
bool IsHello(std::string_view line) {
  constexpr std::string_view greetings[] = {"hello", "hi", "hey", "hallo", "moin", "servus"};
  // In UTF-8, letters such as "ü" consist of bytes from 0x80 on.
  const auto isLetter = [](unsigned char c) { return c >= 0x80 || std::isalpha(c); };
  const std::string_view firstWord(line.begin(), std::ranges::find_if_not(line, isLetter));
  return std::ranges::any_of(greetings, [&](std::string_view greeting) {
    return std::ranges::equal(firstWord, greeting, {}, [](unsigned char c) { return std::tolower(c); });
  });
}

// Returns nothing if no made-up player writes this line.
std::optional<std::string_view> GermanTextOf(std::string_view english) {
  // Each made-up player has some lines of their own, and all share the answers to a hello.
  for (const MadeUpPlayer& person : MadeUpPlayers()) {
    for (const TranslatedLine& line : person.Lines) {
      if (line.English == english) return line.German;
    }
  }
  for (const TranslatedLine& answer : AnswersToHello) {
    if (answer.English == english) return answer.German;
  }
  return std::nullopt;
}

struct ChatLine {
  std::int64_t SenderId = 0;
  std::string Name, Avatar;  // the sender's
  std::int64_t Power = 0;
  std::string Body;     // of a made-up player: in English
  std::int64_t Ts = 0;  // when it was written

  void SetSender(const UserInfoData& info) {
    Name = info.Name.Value().value_or("");
    Avatar = info.Avatar.Value().value_or("");
    Power = info.PowerScore.Value();
  }

  void Write(ChatMessageData& message, const Player& reader) const {
    message.User.PublicId.SetValue(SenderId);
    message.User.Set(Name, Avatar, Power);
    message.Channel.SetValue("general");
    message.Body.SetValue(TextFor(reader));  // what made-up players write is in the reader's language
    message.Ts.SetValue(Ts);
  }

  // What real players write isn't translated.
  std::string TextFor(const Player& reader) const {
    const bool isFromMadeUpPlayer = FindMadeUpPlayer(SenderId) != nullptr;
    const bool readsGerman = reader.State().ReadOnly().Language.Value() == "de";
    if (!isFromMadeUpPlayer || !readsGerman) return Body;
    return std::string(GermanTextOf(Body).value_or(Body));
  }

  using Self = ChatLine;
  static constexpr Framework::Members<&Self::SenderId, &Self::Name, &Self::Avatar, &Self::Power, &Self::Body, &Self::Ts>
      DeclareFields{};
};

struct ChatHistory {
  static constexpr const char* RecordName = "chat";
  std::vector<ChatLine> Lines;     // the latest; the newest is the last
  std::int64_t LinesOfRivals = 0;  // how often a made-up player has written
  std::int64_t Answers = 0;        // how often this was an answer to a hello

  using Self = ChatHistory;
  static constexpr Framework::Members<&Self::Lines, &Self::LinesOfRivals, &Self::Answers> DeclareFields{};
};

// Only a player's hello counts, because made-up players answer it.
bool EndsWithHello(const std::vector<ChatLine>& lines) {
  return !lines.empty() && !FindMadeUpPlayer(lines.back().SenderId) && IsHello(lines.back().Body);
}

// Made-up players write sooner after a player's hello, and when somebody has just come online (`lastArrival`).
std::int64_t MadeUpPlayerWritesAt(const std::vector<ChatLine>& lines, std::int64_t lastArrival) {
  if (lines.empty()) return 0;  // at once
  const std::int64_t lastLineAt = lines.back().Ts;
  const std::int64_t usualTime = lastLineAt + (EndsWithHello(lines) ? SilenceAfterHello : UsualSilence);
  const bool hasSomebodyArrivedSince = lastArrival >= lastLineAt;
  return hasSomebodyArrivedSince ? std::min(usualTime, lastArrival + SilenceAfterArrival) : usualTime;
}

// The made-up players take turns: each writes once before the first one writes again. `linesSoFar` counts their lines.
const MadeUpPlayer& NextSpeaker(const UserRoom& room, std::size_t linesSoFar) {
  const std::size_t count = MadeUpPlayers().size();
  const std::size_t first = room.Luck("chat")() % count;  // Luck always gives the same number here
  // The list is sorted by power, and they shouldn't write in this order. So go on by 29 places each time. This leaves
  // nobody out, because 29 and the number of made-up players, 48, have no common divisor.
  constexpr std::size_t stride = 29;
  return MadeUpPlayers()[(first + linesSoFar * stride) % count];
}

const Joins<ChatRoom> services;

}  // namespace

void ChatRoom::OnArrive(Player& player) {
  TellHistory(player);        // clients don't ask for the latest lines
  _lastArrival = Room.Now();  // a made-up player writes something soon after this
}

void ChatRoom::AfterMessage(Player& player, const UserMessage& message) {
  // What made-up players say is translated, so the client needs it in the new language.
  if (dynamic_cast<const SetLanguageRequest*>(&message)) TellHistory(player);
}

void ChatRoom::TellHistory(Player& player) {
  ChatHistoryData history;
  history.League.SetValue(ChatLeagueDescription::Enum().TryFromId("League_0_7"));  // everybody is in the same room
  for (const ChatLine& line : Room.Peek<ChatHistory>().Lines) line.Write(history.Messages.Add(), player);
  player.Tell(Events().FetchChatHistory, history);
}

// Lets a made-up player write if nobody has written for a while. Returns when to call this again.
std::int64_t ChatRoom::OnPlayerTick(Player& player) {
  const std::vector<ChatLine>& lines = Room.Peek<ChatHistory>().Lines;
  const std::int64_t dueAt = MadeUpPlayerWritesAt(lines, _lastArrival);
  if (Room.Now() < dueAt) return dueAt;

  // When the chat opens for the player, the server calls this function again, as after each change of the player.
  const bool canReadChat = player.State().GetCounter("chat_open").Amount() > 0;
  if (!canReadChat) return NeverTs;

  LetMadeUpPlayerSpeak(/*isAnswer=*/EndsWithHello(lines));
  return Room.Now() + UsualSilence;
}

void ChatRoom::LetMadeUpPlayerSpeak(bool isAnswer) {
  auto& history = Room.Record<ChatHistory>();
  const auto linesSoFar = static_cast<std::size_t>(history.LinesOfRivals);
  ++history.LinesOfRivals;

  const MadeUpPlayer& person = NextSpeaker(Room, linesSoFar);
  if (isAnswer) {
    // All made-up players share the same answers, and give one after the other.
    const auto answersSoFar = static_cast<std::size_t>(history.Answers);
    ++history.Answers;
    Post(person.PublicId, std::string(AnswersToHello[answersSoFar % std::size(AnswersToHello)].English));
  } else {
    // `linesSoFar` counts the lines of all made-up players, who take turns. So this is how often this one has written.
    const std::size_t timesWritten = linesSoFar / MadeUpPlayers().size();
    Post(person.PublicId, std::string(person.Lines[timesWritten % person.Lines.size()].English));
  }
}

Reply ChatRoom::Say(Player& sender, const SendChatMessageRequest& message) {
  const std::string typed = message.MessageBody.Value().value_or("");
  if (Framework::Utf16Length(typed) > MaxLength) return Replies::Error();
  const std::string line = LineForOthers(typed);  // with stars in place of bad words; empty if there is nothing to read
  if (line.empty()) return Replies::Error();
  const bool writesTooFast = !sender.Record<ChatPace>().TryAdd(Room.Now());
  if (writesTooFast) return Replies::Error();
  Post(sender.PublicId(), line);
  return Replies::Ok();
}

void ChatRoom::Post(std::int64_t senderId, std::string body) {
  UserInfoData info;  // the sender's name, avatar and power
  Room.TryWriteUserInfo(senderId, info);

  std::vector<ChatLine>& lines = Room.Record<ChatHistory>().Lines;
  if (lines.size() == MaxLines) lines.erase(lines.begin());
  ChatLine& line = lines.emplace_back();
  line.SenderId = senderId;
  line.SetSender(info);
  line.Body = std::move(body);
  line.Ts = Room.Now();

  for (Player* const player : Room.Online()) {
    ChatMessageData message;
    line.Write(message, *player);
    player->Tell(Events().NewChatMessageNotification, message);
  }
}

void ChatRoom::UpdateSender(const UserInfoData& info) {
  const std::int64_t senderId = info.PublicId.Value();
  const bool hasWritten = std::ranges::count(Room.Peek<ChatHistory>().Lines, senderId, &ChatLine::SenderId) > 0;
  if (!hasWritten) return;

  for (ChatLine& line : Room.Record<ChatHistory>().Lines) {
    if (line.SenderId == senderId) line.SetSender(info);
  }
  // The clients change the lines that they have already got.
  for (Player* const player : Room.Online()) player->Tell(Events().UpdateChatHistory, info);
}

}  // namespace LocalServer
