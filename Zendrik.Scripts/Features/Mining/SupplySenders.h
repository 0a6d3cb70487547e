#pragma once

#include <list>
#include <set>

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Features/Avatars/StoryCharacterViewDescription.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// The people in whose name the mine's supply arrives: those of the buildings that the player has come to. It only
// grows. A service of the session.
class CharacterAfkSendersPool : public IAsyncStartable, public IDisposable {
 public:
  explicit CharacterAfkSendersPool(Shared::IUser& user) : _user(user) {}

  // Both are null while there is nobody.
  const StoryCharacterViewDescription* GetFirst();
  // Any, but seldom the same twice.
  const StoryCharacterViewDescription* GetNext();

  Awaiter<> StartAsync(CancellationToken token) override;
  void Dispose() override;

 private:
  Awaiter<> AddAllPossibleCharacters(const Shared::BuilderDescription& builder);
  Awaiter<> TryAddCharacters(const Shared::BuilderDescription& builder, std::string buildingId);
  void FollowBuildingsOf(const Shared::BuilderDescription& builder);

  Shared::IUser& _user;
  std::set<std::string> _charactersId;
  std::vector<Ref<StoryCharacterViewDescription>> _descriptions;
  const StoryCharacterViewDescription* _previous = nullptr;
  std::optional<Shared::SharedDataObserver> _currentBuilder;
  std::list<Shared::SharedDataObserver> _buildings;
};

}  // namespace Zendrik::Game
