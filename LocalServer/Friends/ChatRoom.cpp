#include "LocalServer/Friends/ChatRoom.h"

#include <cctype>

#include "LocalServer/Friends/ChatPace.h"
#include "LocalServer/Friends/Profanity.h"
#include "LocalServer/Rivals/Rivals.h"
#include "Orvane.Framework/Text/Utf8.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

constexpr std::size_t LinesKept = 50;
constexpr std::int64_t SilenceBeforeRival = 240'000, SilenceBeforeAnswer = 8'000, SilenceAfterArrival = 20'000;

// What any rival answers to a hello.
constexpr RivalLine Answers[] = {
    {"Hello! Good to hear a living voice.", "Hallo! Schön, eine lebende Stimme zu hören."},
    {"Hey there! How's the road?", "Hey! Wie läuft's auf der Straße?"},
    {"Hi! Pull up a crate and sit down.", "Hi! Nimm dir eine Kiste und setz dich."},
    {"Hello! Got any coffee?", "Hallo! Hast du Kaffee dabei?"},
    {"Hey! Still in one piece? Good.", "Hey! Noch alles dran? Sehr gut."},
    {"Hi! And greetings from my watchtower.", "Hi! Und Grüße von meinem Wachturm."},
    {"Hello! Careful, the zombies are awake as well.", "Hallo! Vorsicht, die Zombies sind auch schon wach."},
};

bool IsHello(std::string_view line) {
  constexpr std::string_view words[] = {"hello", "hi", "hey", "hallo", "moin", "servus"};
  const auto isLetter = [](unsigned char c) { return c >= 0x80 || std::isalpha(c); };
  const std::string_view first(line.begin(), std::ranges::find_if_not(line, isLetter));
  return std::ranges::any_of(words, [&](std::string_view word) {
    return std::ranges::equal(first, word, {}, [](unsigned char c) { return std::tolower(c); });
  });
}

const RivalLine* FindLine(std::string_view english) {
  for (const Rival& rival : Rivals()) {
    const auto line = std::ranges::find(rival.Lines, english, &RivalLine::English);
    if (line != rival.Lines.end()) return &*line;
  }
  const auto* const answer = std::ranges::find(Answers, english, &RivalLine::English);
  return answer == std::end(Answers) ? nullptr : answer;
}

struct ChatLine {
  std::int64_t SenderId = 0;
  std::string Name, Avatar;
  std::int64_t Power = 0;
  std::string Body;
  std::int64_t Ts = 0;

  void Take(const UserInfoData& card) {
    Name = card.Name.Value().value_or("");
    Avatar = card.Avatar.Value().value_or("");
    Power = card.PowerScore.Value();
  }
  void Write(ChatMessageData& message, const Player& reader) const {
    message.User.PublicId.SetValue(SenderId);
    message.User.Set(Name, Avatar, Power);
    message.Channel.SetValue("general");
    message.Body.SetValue(BodyFor(reader));
    message.Ts.SetValue(Ts);
  }

  std::string BodyFor(const Player& reader) const {
    if (FindRival(SenderId) && reader.State().ReadOnly().Language.Value() == "de") {
      if (const RivalLine* const line = FindLine(Body)) return std::string(line->German);
    }
    return Body;
  }

  using Self = ChatLine;
  static constexpr Framework::Members<&Self::SenderId, &Self::Name, &Self::Avatar, &Self::Power, &Self::Body, &Self::Ts>
      DeclareFields{};
};

struct ChatHistory {
  static constexpr const char* RecordName = "chat";
  std::vector<ChatLine> Lines;
  std::int64_t LinesOfRivals = 0, Answers = 0;

  using Self = ChatHistory;
  static constexpr Framework::Members<&Self::Lines, &Self::LinesOfRivals, &Self::Answers> DeclareFields{};
};

const Joins<ChatRoom> services;

}  // namespace

void ChatRoom::OnArrive(Player& player) {
  TellHistory(player);
  _lastArrival = Room.Now();
}

void ChatRoom::AfterMessage(Player& player, const UserMessage& message) {
  if (dynamic_cast<const SetLanguageRequest*>(&message)) TellHistory(player);
}

void ChatRoom::TellHistory(Player& player) {
  ChatHistoryData history;
  history.League.SetValue(ChatLeagueDescription::Enum().TryFromId("League_0_7"));
  for (const ChatLine& line : Room.Peek<ChatHistory>().Lines) line.Write(history.Messages.Add(), player);
  player.Tell(Events().FetchChatHistory, history);
}

// All rivals have spoken before one does again, and all have said both of their lines before one comes again.
std::int64_t ChatRoom::OnPlayerTick(Player& player) {
  const std::vector<ChatLine>& lines = Room.Peek<ChatHistory>().Lines;
  const bool isGreeted = !lines.empty() && !FindRival(lines.back().SenderId) && IsHello(lines.back().Body);
  if (!lines.empty()) {
    const std::int64_t last = lines.back().Ts;
    std::int64_t next = last + (isGreeted ? SilenceBeforeAnswer : SilenceBeforeRival);
    if (last <= _lastArrival) next = std::min(next, _lastArrival + SilenceAfterArrival);
    if (Room.Now() < next) return next;
  }
  if (player.State().GetCounter("chat_open").Amount() == 0) return NeverTs;
  auto& history = Room.Record<ChatHistory>();
  const auto turn = static_cast<std::size_t>(history.LinesOfRivals++);
  constexpr std::size_t stride = 29;
  const Rival& rival = Rivals()[(Room.Luck("chat")() % Rivals().size() + turn * stride) % Rivals().size()];
  const RivalLine& line = isGreeted ? Answers[static_cast<std::size_t>(history.Answers++) % std::size(Answers)]
                                    : rival.Lines[turn / Rivals().size() % rival.Lines.size()];
  Post(rival.PublicId, std::string(line.English));
  return Room.Now() + SilenceBeforeRival;
}

Reply ChatRoom::Say(Player& sender, const SendChatMessageRequest& message) {
  const std::string typed = message.MessageBody.Value().value_or("");
  if (Framework::Utf16Length(typed) > MaxLength) return Replies::Error();
  const std::string body = LineForOthers(typed);
  if (body.empty() || !sender.Record<ChatPace>().TryAdd(Room.Now())) return Replies::Error();
  Post(sender.PublicId(), body);
  return Replies::Ok();
}

void ChatRoom::Post(std::int64_t senderId, std::string body) {
  UserInfoData card;
  Room.TryWriteCard(senderId, card);
  std::vector<ChatLine>& lines = Room.Record<ChatHistory>().Lines;
  if (lines.size() == LinesKept) lines.erase(lines.begin());
  lines.push_back({senderId, {}, {}, 0, std::move(body), Room.Now()});
  lines.back().Take(card);

  for (Player* player : Room.Online()) {
    ChatMessageData message;
    lines.back().Write(message, *player);
    player->Tell(Events().NewChatMessageNotification, message);
  }
}

void ChatRoom::UpdateSender(const UserInfoData& card) {
  if (std::ranges::count(Room.Peek<ChatHistory>().Lines, card.PublicId.Value(), &ChatLine::SenderId) == 0) return;
  for (ChatLine& line : Room.Record<ChatHistory>().Lines) {
    if (line.SenderId == card.PublicId.Value()) line.Take(card);
  }
  for (Player* player : Room.Online()) player->Tell(Events().UpdateChatHistory, card);
}

}  // namespace LocalServer
