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
  bool Seen = false;
  std::int64_t Ts = 0;  // when its schedule was last found to have moved on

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

class OffersController : public IStartable, public IScopeTickable<SessionInstaller>, public IDisposable {
 public:
  OffersController(Shared::IUser& user, OffersModel& model, OfferCollectionsSaveData& saved)
      : _user(user), _model(model), _saved(saved) {}

  void Start() override {
    _saved.Load();
    bool isDirty = false;
    for (const Shared::OfferCollectionDescription& description : _user.Metadata().OfferCollections) {
      OfferCollectionModel& collection =
          *_model.Collections.emplace_back(std::make_unique<OfferCollectionModel>(_user, description));
      const std::string& id = description.Id();
      OfferCollectionSaveData entry = _saved.Get(id);
      if (collection.Timer) {
        const Shared::ScheduleDescription& schedule = collection.Timer->Schedule;
        if (schedule.Calculate(_user, entry.Ts) != schedule.Calculate(_user, _user.Time().Now())) {
          entry.Ts = _user.Time().Now();
          isDirty = true;
        }
      }
      _saved.Set(id, entry);
      collection.Seen.SetValue(entry.Seen);
      _bindings.Listen(collection.Seen.Changed, [this, &id](const bool&, const bool& isSeen) {
        _saved.Set(id, {isSeen, _saved.Get(id).Ts});
        _saved.Save();
      });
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
  Shared::IUser& _user;
  OffersModel& _model;
  OfferCollectionsSaveData& _saved;
  Bindings _bindings;
};

const Services<OffersModel, OfferCollectionsSaveData, OffersController> services;

}  // namespace

OfferCollectionModel::OfferCollectionModel(Shared::IUser& user, const Shared::OfferCollectionDescription& description)
    : Description(description), Data(user.GetOfferCollection(description.Id())), _user(user) {
  if (const auto* const scheduled = Shared::TryGet<Shared::ScheduleRequirement>(*description.Requirement)) {
    Timer = std::make_unique<ScheduleTimerModel>(user, user.Metadata().Schedules.Get(scheduled->Schedule));
    Timer->Update();
  }
  for (const std::string& id : description.OfferIds) Offers.push_back(&user.Metadata().Offers.Get(id));
  for (const Shared::OfferDescription* offer : Offers) {
    Shared::StateObserver& observer = *_requirements.emplace_back(offer->Requirement->Observe(user));
    observer.OnValueChanged.Subscribe(On<&OfferCollectionModel::OnOfferStateChanged>(this));
    observer.Activate();
  }
}

OfferCollectionModel::~OfferCollectionModel() = default;

// The observers hear one after the other, so where one offer makes way for the next they are all false for a moment.
void OfferCollectionModel::OnOfferStateChanged(bool, bool) {
  State.SetValue(std::ranges::any_of(Offers, [&](const auto* offer) { return offer->Requirement->IsMet(_user); }));
}

Awaiter<Ref<OfferCollectionViewDescription>> OfferCollectionModel::GetOfferCollectionViewDescription() const {
  return ViewDescriptionManager::RequireViewDescription<OfferCollectionViewDescription>(Description.Id());
}

}  // namespace Zendrik::Game
