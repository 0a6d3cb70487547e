// The services that receive the messages of the chat. They exist while the game runs.

#include "Zendrik.Scripts/Session/Scopes/Installer.h"

namespace Zendrik::Game {
namespace {

// When this part of the game starts, it creates an object of each of these classes. It finds them by their names,
// because each class has registered itself (Engine::Services).
const Installer<ChatInstaller> chatInstaller({
    {"ChatEventsHandleController"},
    {"RestartChatMessagesController"},
    {"GlobalChatRoomLeagueParameterController"},
});

}  // namespace
}  // namespace Zendrik::Game
