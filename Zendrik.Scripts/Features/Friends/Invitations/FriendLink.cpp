#include "Zendrik.Scripts/Features/Friends/Invitations/FriendLink.h"

#include <fmt/format.h>

#include <charconv>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Shared/Messages/FriendsMessages.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Links/DeepLinks.h"
#include "Zendrik.Scripts/Session/Links/Invitations.h"
#include "Zendrik.Scripts/Session/Sdks/SocialLoginSdk.h"
#include "Zendrik.Scripts/Session/Sdks/SystemLinks.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {
namespace {

const Services<FriendDeepLinkController, DeepLinkFacebookSharingService> services;

constexpr std::string_view FriendLinkBase = "zendrik://friend-link";

void Log(std::string_view line) {
  Engine::Logger::Log(line, "client");
}

std::optional<std::int64_t> NumberIn(const std::string& text) {
  std::int64_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

}  // namespace

void FriendDeepLinkController::Start() {
  Log(fmt::format("deeplink DeepLinkFriendRequestController.Activate IsFriendRequest:{0}", IsFriendRequest()));
  _updates = _links.ListenToUpdates(Framework::On<&FriendDeepLinkController::TryToSendFriendRequest>(this));
}

bool FriendDeepLinkController::IsFriendRequest() const {
  if (!_links.DeepLink()) return false;
  const std::string& url = _links.DeepLink()->BaseUrl;
  return url.substr(0, url.find_last_not_of('/') + 1) == FriendLinkBase;
}

void FriendDeepLinkController::TryToSendFriendRequest() {
  Log(fmt::format("deeplink OnDeeplinkUpdated IsFriendRequest:{0}", IsFriendRequest()));
  if (!IsFriendRequest()) return;
  const auto& parameters = _links.DeepLink()->Parameters;
  const auto id = parameters.find("pubid"), stamp = parameters.find("ts");
  if (id == parameters.end()) return Log("deeplink error get public id");
  const std::optional publicId = NumberIn(id->second);
  if (!publicId || *publicId <= 0) return Log("deeplink error parse public id: '" + id->second + "'");
  if (stamp == parameters.end()) return;
  const std::optional ts = NumberIn(stamp->second);
  if (!ts) return Log("deeplink error parse ts");
  _links.Clear();
  std::exchange(_sending, {}).Cancel();
  Forget(SendFriendRequest(*publicId, *ts, _sending.Token()));
}

Awaiter<> FriendDeepLinkController::SendFriendRequest(std::int64_t publicId, std::int64_t ts, CancellationToken token) {
  Log("deeplink SendFriendRequest publicId:" + std::to_string(publicId));
  co_await Engine::Until([this] { return _network.UserPeer.IsConnected().Value() && _user.PublicId().Value() > 0; },
                         token);
  const Framework::Reply reply = co_await _commands.Send<Shared::InvitedRequest>(publicId, ts);
  if (reply.IsRight()) co_return Log("invite request success : " + reply.AsRight().ToString());
  Engine::Logger::LogWarning("invite request failed : " + reply.AsLeft().ToString(), "client");
  if (std::string why; reply.AsLeft().TryAsString(why) && why == "link_not_found" && IsTutorialComplete(_user)) {
    IsLinkOutdated.SetValue(true);
  }
}

Awaiter<Framework::IEither<std::string, std::string>> FriendDeepLinkController::CreateLink() {
  const Framework::Reply reply = co_await _commands.Send<Shared::CreateInvitationRequest>();
  if (reply.IsLeft()) co_return Framework::Left(reply.AsLeft().ToString());
  const DeeplinkImageUrlService::Url image = co_await _image.GetImageUrl();
  // All but the first two are for the link's preview.
  LinkParameters parameters{{"pubid", std::to_string(_user.PublicId().Value())},
                            {"ts", std::to_string(reply.AsRight().AsLong())},
                            {"af_og_title", Translate("game_title")},
                            {"af_og_description", Translate("game_description")},
                            {"af_og_image", image.IsRight() ? image.AsRight() : ""},
                            {"af_og_app_id", _socialLogin.AppId()},
                            {"af_og_image_width", "200"},
                            {"af_og_image_height", "200"}};
  co_return co_await _generator.GenerateInviteLink(InvitationType::InviteFriend, std::string(FriendLinkBase),
                                                   std::move(parameters));
}

Awaiter<> DeepLinkFacebookSharingService::ShareLink(std::string link) {
  const auto log = [](std::string_view line) { Engine::Logger::Log(line, "facebook"); };
  if (_system.TrySendText("com.facebook.orca", link)) co_return log("Opened Messenger with referral link");
  ShareResult result = co_await _sdk.ShareLink(link, ShareDialogMode::Native);
  if (!result.Cancelled && !result.Error.empty()) result = co_await _sdk.ShareLink(link, ShareDialogMode::Automatic);
  log(result.Cancelled       ? "Facebook invitation link sharing cancelled"
      : result.Error.empty() ? "Facebook invitation link shared successfully"
                             : "Facebook invitation link sharing failed");
}

}  // namespace Zendrik::Game
