// The services that receive the messages of the chat. They exist while the game runs.

#include "Zendrik.Scripts/Session/Scopes/Installer.h"

namespace Zendrik::Game {
namespace {

// The services that receive the messages of the chat: the game creates an object of each class that is named here.
const Installer<ChatInstaller> chatInstaller({
    {"ChatEventsHandleController"},
    {"RestartChatMessagesController"},
    {"GlobalChatRoomLeagueParameterController"},
});

}  // namespace
}  // namespace Zendrik::Game
