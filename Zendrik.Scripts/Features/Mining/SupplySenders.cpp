#include "Zendrik.Scripts/Features/Mining/SupplySenders.h"

#include "Engine/Geometry/Random.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/WeaponQueries.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"
#include "Zendrik.Scripts/Session/Commands/ExecuteActionAfterDelayController.h"

namespace Zendrik::Game {

const StoryCharacterViewDescription* CharacterAfkSendersPool::GetFirst() {
  _previous = _descriptions.empty() ? nullptr : _descriptions.front().Get();
  return _previous;
}

const StoryCharacterViewDescription* CharacterAfkSendersPool::GetNext() {
  if (_descriptions.empty()) return nullptr;  // nobody can send supplies yet
  const auto draw = [this] { return _descriptions[Engine::Random::Range(0, int(_descriptions.size()))].Get(); };
  const StoryCharacterViewDescription* drawn = draw();
  if (drawn == _previous) drawn = draw();  // a second try makes it rare that the same person comes twice in a row
  _previous = drawn;
  return drawn;
}

// Finds those who can send supplies in all bases that the player has reached. In the code, a base is a "builder".
Awaiter<> CharacterAfkSendersPool::StartAsync(CancellationToken) {
  _currentBuilder.emplace(_user.CurrentBuilder(), [this] { OnNextBase(); });  // called when CurrentBuilder changes

  const Shared::BuilderDescription* const current = _user.CurrentBuilder().Value();
  if (!current) co_return;
  FollowBuildingsOf(*current);  // whenever a building is finished, its people can send supplies, too
  for (const Shared::BuilderDescription& base : _user.Metadata().Builders) {
    co_await AddAllPossibleCharacters(base);
    if (&base == current) break;  // the player hasn't come to the others yet
  }
}

void CharacterAfkSendersPool::OnNextBase() {
  const Shared::BuilderDescription* const current = _user.CurrentBuilder().Value();
  if (!current) return;
  FollowBuildingsOf(*current);
  Forget(AddAllPossibleCharacters(*current));
}

// The people who belong to a building of this base, or to a weapon, can send supplies as soon as it is finished.
void CharacterAfkSendersPool::FollowBuildingsOf(const Shared::BuilderDescription& base) {
  _buildings.clear();
  const Shared::BuilderDescription& workshop = _user.Metadata().Builders.Get(Shared::WeaponBuilderId);
  for (const Shared::BuilderDescription* place : {&base, &workshop}) {
    for (const std::string& id : place->Buildings) {  // in the workshop, these are the weapons
      Shared::BuildingData& building = _user.GetBuilding(id);
      if (building.IsFinalGrade()) continue;  // it is finished already
      _buildings.emplace_back(building, [this, &base, &building, id] {
        // The people who come with a weapon are listed in the description of the base, because they live there.
        if (building.IsFinalGrade()) Forget(TryAddCharacters(base, id));
      });
    }
  }
}

// People can send supplies if they belong to a finished building of the base, or to the one that the player is building
// now. The weapons that the player makes for this base count as buildings, too.
Awaiter<> CharacterAfkSendersPool::AddAllPossibleCharacters(const Shared::BuilderDescription& base) {
  for (const Shared::ListedBuilding& listed : Shared::GetBuildingsAndEquips(_user, base)) {
    co_await TryAddCharacters(base, listed.Building->Id());
    const bool isFinished = _user.GetBuilding(listed.Building->Id()).IsFinalGrade();
    if (!isFinished) break;
  }
}

// Lets the people who belong to this building of the base send supplies.
Awaiter<> CharacterAfkSendersPool::TryAddCharacters(const Shared::BuilderDescription& base, std::string buildingId) {
  const auto look = co_await ViewDescriptionManager::GetViewDescription<BuilderViewDescription>(base.Id());
  if (!look) co_return;
  const std::vector<NPCBuildingBinding> senders = look->NpcSupplySenders;  // those of all buildings
  ViewDescriptionManager::Release(look);

  for (const auto& [npc, building] : senders) {
    if (building != buildingId || npc.empty()) continue;
    const bool isNew = _charactersId.insert(npc).second;
    if (!isNew) continue;

    const auto character = co_await ViewDescriptionManager::GetViewDescription<StoryCharacterViewDescription>(npc);
    if (character) {
      _descriptions.push_back(character);
    } else {
      Engine::Logger::LogError("Not Found " + npc + " viewDescription");
    }
  }
}

void CharacterAfkSendersPool::Dispose() {
  _currentBuilder.reset();
  _buildings.clear();
  OwnCoroutines().Abandon();
  for (const auto& character : std::exchange(_descriptions, {})) ViewDescriptionManager::Release(character);
}

// Every few seconds, brings the player a portion of what the mine has produced.
struct CharactersSendSupplyController final : ExecuteActionAfterDelayController {
  explicit CharactersSendSupplyController(Shared::IUser& user)
      : ExecuteActionAfterDelayController(user, "afk_characters_supply_send") {}

  // Returns how many seconds pass before the player gets the next supplies from the mine.
  float GetOffset() override { return Engine::Random::Range(2.3f, 4.7f); }
};

// Every day, gives the player a free skip, with which they get at once what the mine produces in several hours.
struct SkipAFKTimeController final : ExecuteActionAfterDelayController {
  SkipAFKTimeController(Shared::IUser& user, const PaymentFacade& payments)
      : ExecuteActionAfterDelayController(user, "afk_reset_skip_counter"), _payments(payments) {}

  // Each skip that is bought makes the next one of the same day dearer. So one that is paid for at midnight comes
  // first, and only then the new day begins.
  void ScopeTick() override {
    if (!_payments.IsBuying()) ExecuteActionAfterDelayController::ScopeTick();
  }

  // Returns 0, so that the player gets the free skip as soon as the new day begins.
  float GetOffset() override { return 0; }

 private:
  const PaymentFacade& _payments;
};

namespace {
const Services<CharacterAfkSendersPool, CharactersSendSupplyController, SkipAFKTimeController> services;
}  // namespace

}  // namespace Zendrik::Game
