// What feeds the chat, for as long as the lobby lasts.

#include "Zendrik.Scripts/Session/Scopes/Installer.h"

namespace Zendrik::Game {
namespace {

const Installer<ChatInstaller> chatInstaller({
    {"ChatEventsHandleController"},
    {"RestartChatMessagesController"},
    {"GlobalChatRoomLeagueParameterController"},
});

}  // namespace
}  // namespace Zendrik::Game
