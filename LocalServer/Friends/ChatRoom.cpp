#include "LocalServer/Friends/ChatRoom.h"

#include "LocalServer/Friends/Profanity.h"
#include "LocalServer/Rivals/Rivals.h"
#include "Orvane.Framework/Text/Utf8.h"
#include "Orvane.Local.Shared/Chat/ChatAntiSpam.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

constexpr std::size_t LinesKept = 50;
constexpr std::int64_t SilenceBeforeRival = 240'000;

// Each player gets them in their own language.
struct RivalLine {
  std::string_view English, German;
};
constexpr RivalLine RivalLines[] = {
    {"Hello, survivors! Anybody out there?", "Hallo, Überlebende! Ist da draußen jemand?"},
    {"Three sixes in a row, and then a zombie. Typical.", "Dreimal die Sechs, und dann ein Zombie. Typisch."},
    {"Tip: raise your bet when a chest is ahead.", "Tipp: Erhöht den Einsatz, wenn eine Truhe vor euch liegt."},
    {"Who raided my base? I had just fixed that!", "Wer hat meine Basis überfallen? Die war frisch repariert!"},
    {"Finally finished my garden. Worth every crate.", "Endlich ist mein Garten fertig. Jede Kiste wert."},
    {"That last boss hits hard. Upgrade your weapon first.",
     "Der letzte Boss schlägt hart zu. Erst die Waffe verbessern!"},
    {"Out of energy again. See you in an hour.", "Schon wieder keine Energie. Bis in einer Stunde."},
    {"I still need one card for my album.", "Mir fehlt noch eine Karte für mein Album."},
    {"Left or right at the fork? I always go left.", "Links oder rechts an der Gabelung? Ich gehe immer links."},
    {"Good luck on the road, everybody!", "Viel Glück auf dem Weg, ihr alle!"},
};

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
      const auto* const line = std::ranges::find(RivalLines, Body, &RivalLine::English);
      if (line != std::end(RivalLines)) return std::string(line->German);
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
  std::int64_t LinesOfRivals = 0;

  static constexpr Framework::Members<&ChatHistory::Lines, &ChatHistory::LinesOfRivals> DeclareFields{};
};

struct ChatPace {
  static constexpr const char* RecordName = "chat_pace";
  std::vector<std::int64_t> Times;  // of the player's latest lines

  static constexpr Framework::Members<&ChatPace::Times> DeclareFields{};
};

const Joins<ChatRoom> services;

}  // namespace

void ChatRoom::AfterMessage(Player& player, const UserMessage& message) {
  if (dynamic_cast<const SetLanguageRequest*>(&message)) TellHistory(player);
}

void ChatRoom::TellHistory(Player& player) {
  ChatHistoryData history;
  history.League.SetValue(ChatLeagueDescription::Enum().TryFromId("League_0_7"));
  for (const ChatLine& line : Room.Peek<ChatHistory>().Lines) line.Write(history.Messages.Add(), player);
  player.Tell(Events().FetchChatHistory, history);
}

std::int64_t ChatRoom::OnPlayerTick(Player& player) {
  const std::vector<ChatLine>& lines = Room.Peek<ChatHistory>().Lines;
  if (!lines.empty() && Room.Now() < lines.back().Ts + SilenceBeforeRival) return lines.back().Ts + SilenceBeforeRival;
  if (player.State().GetCounter("chat_open").Amount() == 0) return NeverTs;
  const std::int64_t number = Room.Record<ChatHistory>().LinesOfRivals++;
  Post(Rivals()[Room.Luck("chat", number)() % Rivals().size()].PublicId,
       std::string(RivalLines[static_cast<std::size_t>(number) % std::size(RivalLines)].English));
  return Room.Now() + SilenceBeforeRival;
}

Reply ChatRoom::Say(Player& sender, const SendChatMessageRequest& message) {
  const std::string typed = message.MessageBody.Value().value_or("");
  if (Framework::Utf16Length(typed) > MaxLength) return Replies::Error();
  const std::string body = LineForOthers(typed);
  if (body.empty()) return Replies::Error();

  std::vector<std::int64_t>& times = sender.Record<ChatPace>().Times;
  std::erase_if(times, [this](std::int64_t time) { return std::abs(Room.Now() - time) >= ChatAntiSpam::Period; });
  if (times.size() == ChatAntiSpam::MostAtServer) return Replies::Error();
  times.push_back(Room.Now());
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
