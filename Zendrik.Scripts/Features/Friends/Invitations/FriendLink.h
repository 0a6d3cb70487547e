#pragma once

#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Network {
class NetworkModel;
}
namespace Zendrik::Shared {
class IUser;
}

// The link by which a player invites others, "zendrik://friend-link?pubid=ID&ts=STAMP". Whoever has both numbers
// becomes that player's friend, so the stamp stands in no log. Both classes are services of the lobby.
namespace Zendrik::Game {

class CommandManagerModel;
class DeeplinkImageUrlService;
class DeepLinkManager;
class InvitationLinkGenerator;
class ISocialLoginSdk;
class ISystemLinks;

// Makes the player's link, and answers that of another.
class FriendDeepLinkController : public IStartable {
 public:
  FriendDeepLinkController(CommandManagerModel& commands, const Network::NetworkModel& network, DeepLinkManager& links,
                           InvitationLinkGenerator& generator, DeeplinkImageUrlService& image, Shared::IUser& user,
                           ISocialLoginSdk& socialLogin)
      : _commands(commands),
        _network(network),
        _links(links),
        _generator(generator),
        _image(image),
        _user(user),
        _socialLogin(socialLogin) {}

  // The server no longer knows a link that was opened. Whoever tells the player takes it back.
  Tools::Property<bool> IsLinkOutdated;

  void Start() override;
  // Left says why there is none.
  Awaiter<Framework::IEither<std::string, std::string>> CreateLink();

 private:
  bool IsFriendRequest() const;
  void TryToSendFriendRequest();
  Awaiter<> SendFriendRequest(std::int64_t publicId, std::int64_t ts, CancellationToken token);

  CommandManagerModel& _commands;
  const Network::NetworkModel& _network;
  DeepLinkManager& _links;
  InvitationLinkGenerator& _generator;
  DeeplinkImageUrlService& _image;
  Shared::IUser& _user;
  ISocialLoginSdk& _socialLogin;
  Framework::CancellationSource _sending;
  Framework::Subscription _updates;
};

// Hands a link to the social network's messenger or, without that, to its dialog for sharing.
class DeepLinkFacebookSharingService : public Service {
 public:
  DeepLinkFacebookSharingService(ISystemLinks& system, ISocialLoginSdk& sdk) : _system(system), _sdk(sdk) {}

  Awaiter<> ShareLink(std::string link);

 private:
  ISystemLinks& _system;
  ISocialLoginSdk& _sdk;
};

}  // namespace Zendrik::Game
