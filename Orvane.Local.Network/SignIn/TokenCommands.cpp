#include "Orvane.Local.Network/SignIn/TokenCommands.h"

#include <fmt/format.h>

#include "Orvane.Local.Network/NetworkContext.h"
#include "Orvane.Local.Network/SignIn/TokenStorage.h"

namespace Network::Commands {
namespace {

// A token is stored with the way in which the player has signed in: "a81bc|guest".
constexpr char Separator = '|';
// No service gives a longer key, so a longer one was damaged while it was stored.
constexpr std::size_t MaxKeySize = 4096;

// For instance "a81bc|guest": the key, and how the player has signed in.
Token Parse(const std::string& text) {
  const std::size_t separator = text.rfind(Separator);
  ValidToken token{text.substr(0, separator)};  // without a separator, the key is the whole text
  if (token.Key.empty() || token.Key.size() > MaxKeySize) return std::nullopt;

  if (separator != text.npos) token.Type = SocialTypeFromId(std::string_view(text).substr(separator + 1));
  return token;
}

}  // namespace

Tools::AwaitModelTask<> LoadTokenCommand::Run(NetworkContext& context, NetworkModel&, NetworkComponent&) {
  const auto stored = co_await context.TokenStorage.Get(_key);
  CallComplete(stored.IsRight() && stored.AsRight() ? Parse(*stored.AsRight()) : std::nullopt);
}

Tools::AwaitModelTask<> SaveTokenCommand::Run(NetworkContext& context, NetworkModel&, NetworkComponent&) {
  const auto saved =
      co_await context.TokenStorage.Put(_key, fmt::format("{}{}{}", _token.Key, Separator, IdOf(_token.Type)));
  if (saved.IsLeft()) context.Logger.Error("Receive token saving error = " + saved.AsLeft());
  CallComplete(saved);
}

Tools::AwaitModelTask<> DeleteTokenCommand::Run(NetworkContext& context, NetworkModel&, NetworkComponent&) {
  const auto deleted = co_await context.TokenStorage.Delete(_key);
  if (deleted.IsLeft()) context.Logger.Error("Receive token deleting error = " + deleted.AsLeft());
  CallComplete(deleted);
}

}  // namespace Network::Commands
