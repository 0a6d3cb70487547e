// The services that receive the messages of the chat. They exist while the game runs.

#include "Zendrik.Scripts/Session/Scopes/Installer.h"

namespace Zendrik::Game {
namespace {

// The game creates an object of each of these classes.
const Installer<ChatInstaller> chatInstaller({
    {"ChatEventsHandleController"},
    {"RestartChatMessagesController"},
    {"GlobalChatRoomLeagueParameterController"},
});

}  // namespace
}  // namespace Zendrik::Game
