#pragma once

#include <list>
#include <set>

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Features/Avatars/StoryCharacterViewDescription.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// When supplies arrive from the mine, it looks as if one of the people who live in the player's bases had sent them.
// This class chooses the person. Some buildings of a base have people who belong to them. These can send supplies from
// the time when the building is finished, or a little earlier (AddAllPossibleCharacters).
class CharacterAfkSendersPool : public IAsyncStartable, public IDisposable {
 public:
  explicit CharacterAfkSendersPool(Shared::IUser& user) : _user(user) {}

  // If the tutorial shows the mine, this person seems to send the first supplies. Null if there is nobody yet.
  const StoryCharacterViewDescription* GetFirst();
  // Returns a random person, who is rarely the same as the last time. Returns null if there is nobody.
  const StoryCharacterViewDescription* GetNext();

  Awaiter<> StartAsync(CancellationToken token) override;
  void Dispose() override;

 private:
  Awaiter<> AddAllPossibleCharacters(const Shared::BuilderDescription& base);
  Awaiter<> TryAddCharacters(const Shared::BuilderDescription& base, std::string buildingId);
  void OnNextBase();
  void FollowBuildingsOf(const Shared::BuilderDescription& base);

  Shared::IUser& _user;
  std::set<std::string> _charactersId;                            // those that have been added, or are being loaded
  std::vector<Ref<StoryCharacterViewDescription>> _descriptions;  // the people, in the order in which they were added
  const StoryCharacterViewDescription* _previous = nullptr;       // the result of the last GetFirst or GetNext
  std::optional<Shared::SharedDataObserver> _currentBuilder;      // calls OnNextBase
  std::list<Shared::SharedDataObserver> _buildings;               // let the people of a finished building send supplies
};

}  // namespace Zendrik::Game
