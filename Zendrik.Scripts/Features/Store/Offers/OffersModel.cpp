#include "Zendrik.Scripts/Features/Store/Offers/OffersModel.h"

#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Purchases/OfferData.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"
#include "Orvane.Local.Shared/Schedules/ScheduleRequirement.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Saves/ClientSaveData.h"
#include "Zendrik.Scripts/Common/Saves/SaveExtension.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Store/OfferViewDescriptions.h"

namespace Zendrik::Game {
namespace {

struct OfferCollectionSaveData {
  bool Seen = false;  // whether the player has seen the collection's window
  // When the game last noticed that the collection had begun or ended. The game checks this at each start.
  std::int64_t Ts = 0;

  static constexpr Members<&OfferCollectionSaveData::Seen, &OfferCollectionSaveData::Ts> DeclareFields{};
};

struct OfferCollectionsSaveItems {
  OrderedMap<std::string, OfferCollectionSaveData> OfferCollections;

  static constexpr Members<&OfferCollectionsSaveItems::OfferCollections> DeclareFields{};
};

struct OfferCollectionsSaveData : ClientSaveData<OfferCollectionsSaveItems> {
  std::string_view FileName() const override { return SaveExtension::PromotionsFileName; }

  OfferCollectionSaveData Get(const std::string& id) const {
    const OfferCollectionSaveData* const entry = SaveData.OfferCollections.Find(id);
    return entry ? *entry : OfferCollectionSaveData();
  }
  void Set(const std::string& id, OfferCollectionSaveData entry) { SaveData.OfferCollections.Set(id, entry); }
};

// Fills the OffersModel at the start of the session. From then on, keeps its countdowns up to date, and stores which
// collections the player has seen.
class OffersController : public IScopeLoader<SessionInstaller>,
                         public IScopeTickable<SessionInstaller>,
                         public IDisposable {
 public:
  OffersController(Shared::IUser& user, OffersModel& model, OfferCollectionsSaveData& saved)
      : _user(user), _model(model), _saved(saved) {}

  // For each collection, `_saved` keeps whether the player has seen it.
  Awaiter<> ScopeLoadAsync(CancellationToken) override {
    _saved.Load();
    bool isDirty = false;  // whether the file has to be written again
    const auto& collections = _user.Metadata().OfferCollections;
    std::vector<std::string> ids;
    for (const Shared::OfferCollectionDescription& description : collections) ids.push_back(description.Id());
    const auto looks = co_await ViewDescriptionManager::GetViewDescriptions<OfferCollectionViewDescription>(ids);
    for (const auto& [id, look] : looks) {
      if (!look) continue;
      OfferCollectionModel& collection =
          *_model.Collections.emplace_back(std::make_unique<OfferCollectionModel>(_user, collections.Get(id)));
      const bool hasBegunOrEnded = NoteSchedule(collection);
      if (hasBegunOrEnded) isDirty = true;
      RememberSeen(collection);  // sets `Seen`, and saves it whenever it changes
    }
    if (isDirty) _saved.Save();
  }

  void ScopeTick() override {
    for (const auto& collection : _model.Collections) {
      if (collection->Timer && collection->State.Value()) collection->Timer->Update();
    }
  }

  void Dispose() override { _bindings.ClearBindings(); }

 private:
  // Returns true if the collection has begun or ended since the game last noticed such a change (Ts).
  bool NoteSchedule(const OfferCollectionModel& collection) {
    const std::string& id = collection.Description.Id();
    OfferCollectionSaveData entry = _saved.Get(id);
    const bool hasChanged = HasScheduleChanged(collection, /*since=*/entry.Ts);
    if (hasChanged) entry.Ts = _user.Time().Now();
    _saved.Set(id, entry);  // also without a change, because a new collection has no entry yet
    return hasChanged;
  }

  void RememberSeen(OfferCollectionModel& collection) {
    const std::string& id = collection.Description.Id();
    collection.Seen.SetValue(_saved.Get(id).Seen);
    _bindings.Listen(collection.Seen.Changed, [this, &id](const bool&, const bool& isSeen) {
      OfferCollectionSaveData entry = _saved.Get(id);
      entry.Seen = isSeen;
      _saved.Set(id, entry);
      _saved.Save();
    });
  }

  // The schedule changes when the collection begins or ends.
  bool HasScheduleChanged(const OfferCollectionModel& collection, std::int64_t since) const {
    if (!collection.Timer) return false;
    const Shared::ScheduleDescription& schedule = collection.Timer->Schedule;
    return schedule.Calculate(_user, since) != schedule.Calculate(_user, _user.Time().Now());
  }

  Shared::IUser& _user;
  OffersModel& _model;
  OfferCollectionsSaveData& _saved;
  Bindings _bindings;
};

const Services<OffersModel, OfferCollectionsSaveData, OffersController> services;

}  // namespace

OfferCollectionModel::OfferCollectionModel(Shared::IUser& user, const Shared::OfferCollectionDescription& description)
    : Description(description), Data(user.GetOfferCollection(description.Id())), _user(user) {
  // If the collection is only active for some time, its requirement names a schedule.
  if (const auto* const scheduled = Shared::TryGet<Shared::ScheduleRequirement>(*description.Requirement)) {
    Timer = std::make_unique<ScheduleTimerModel>(user, user.Metadata().Schedules.Get(scheduled->Schedule));
    Timer->Update();
  }

  for (const std::string& id : description.OfferIds) Offers.push_back(&user.Metadata().Offers.Get(id));
  ObserveOffers();  // sets State, now and whenever it changes
}

void OfferCollectionModel::ObserveOffers() {
  // Activate also calls OnOfferStateChanged once, which sets State for the first time.
  for (const Shared::OfferDescription* offer : Offers) {
    Shared::StateObserver& observer = *_requirements.emplace_back(offer->Requirement->Observe(_user));
    observer.OnValueChanged.Subscribe(On<&OfferCollectionModel::OnOfferStateChanged>(this));
    observer.Activate();
  }
}

OfferCollectionModel::~OfferCollectionModel() = default;

void OfferCollectionModel::OnOfferStateChanged(bool, bool) {
  // Check the requirements of all offers here, instead of asking their observers. When one offer takes the place of
  // another, the observers notice this one after the other. For a moment, it would seem that there is no offer.
  const auto isOffered = [&](const auto* offer) { return offer->Requirement->IsMet(_user); };
  State.SetValue(std::ranges::any_of(Offers, isOffered));
}

Awaiter<Ref<OfferCollectionViewDescription>> OfferCollectionModel::GetOfferCollectionViewDescription() const {
  return ViewDescriptionManager::GetViewDescription<OfferCollectionViewDescription>(Description.Id());
}

}  // namespace Zendrik::Game
