#include "Zendrik.Scripts/Interface/FeatureLocks/FeatureLockView.h"

#include <map>

#include "Engine/Log/Logger.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Interface/FeatureLocks/FeatureLocks.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<FeatureLockView, FlaggedFutureLockedButton> classes;

std::multimap<std::string, Ref<FeatureLockView>> initializedLocks;  // by the ids of their locks

}  // namespace

FeatureLockView::FeatureLockView() = default;
FeatureLockView::~FeatureLockView() = default;

void FeatureLockView::DeclareFields(Framework::Fields<FeatureLockView> fields) {
  using Self = FeatureLockView;
  Framework::Members<&Self::_featureLockId, &Self::_reverseState, &Self::_tooltipInstancer, &Self::_stateGroup>()(
      fields);
}

void FlaggedFutureLockedButton::DeclareFields(Framework::Fields<FlaggedFutureLockedButton> fields) {
  Framework::MembersAfter<FlaggedButton, &FlaggedFutureLockedButton::FeatureLockView>()(fields);
}

void FeatureLockView::Initialize(Shared::IUser& user) {
  if (_initialized) return;
  _loading.Stop();
  _loading.Start(Load(user));
}

// The description of the lock says how far the player must have come before the button can be used.
Framework::Awaiter<> FeatureLockView::Load(Shared::IUser& user) {
  if (_featureLockId.empty()) co_return FollowLock();  // without a lock, the button can always be used

  const Ref<FeatureLockViewDescription> lock =
      co_await ViewDescriptionManager::GetViewDescription<FeatureLockViewDescription>(_featureLockId);
  if (lock) {
    if (lock->Settings) _behaviour = lock->Settings->BuildBehaviour(user);
    ViewDescriptionManager::Release(lock);
    _initialized = true;                             // Initialize does nothing from now on, until Clear is called
    initializedLocks.emplace(_featureLockId, this);  // the tutorial finds this view there
  } else {
    // _initialized stays false, so the next call of Initialize looks for the description again.
    Engine::Logger::LogError(
        "Not found view description for feature lock with id '" + _featureLockId + "'. Button will be available", this);
  }
  FollowLock();  // shows whether the button can be used, now and whenever this changes
}

void FeatureLockView::FollowLock() {
  if (_behaviour) {
    _changes = _behaviour->Unlocked.Changed.Listen(Framework::On<&FeatureLockView::OnUnlockedChanged>(this));
    ShowLock(_behaviour->Unlocked.Value());
  } else {
    _changes = {};
    ShowLock(/*isUnlocked=*/true);
  }
}

void FeatureLockView::Clear(bool removeFromStorage) {
  _loading.Stop();
  _changes = {};
  _behaviour.reset();
  _initialized = false;

  if (removeFromStorage) {  // from the list in which the tutorial finds the locks
    std::erase_if(initializedLocks, [&](const auto& entry) { return !entry.second || entry.second == this; });
  }
}

void FeatureLockView::OnDestroyed() {
  Clear();
  UIView::OnDestroyed();
}

void FeatureLockView::ActivateCustomState(int state, const std::string& tooltipLocale) {
  _changes = {};  // until RevertCustomState is called, the lock doesn't count
  Apply(state, /*showsTooltip=*/true, tooltipLocale);
}

void FeatureLockView::RevertCustomState() {
  FollowLock();
}

// With `_reverseState`, the button can be used only while the lock is closed.
void FeatureLockView::ShowLock(bool isUnlocked) {
  const bool isAvailable = isUnlocked != _reverseState;
  const std::string tooltipLocale = _behaviour ? _behaviour->GetTooltipLocale() : "";
  Apply(/*state=*/isAvailable ? 1 : 0, /*showsTooltip=*/!isAvailable, tooltipLocale);
}

// The state is 0 for locked, and 1 for unlocked. `tooltipLocale` is the key of the text that says why the button is
// locked.
void FeatureLockView::Apply(int state, bool showsTooltip, const std::string& tooltipLocale) {
  if (!_stateGroup) _stateGroup = Owner().Find<DataBinding::StateGroup>();
  if (!_tooltipInstancer) _tooltipInstancer = Owner().FindInChildren<TooltipInstancer>(Engine::Search::All);
  _stateGroup->SetState(state);

  if (!_tooltipInstancer) return;
  auto* const text = _tooltipInstancer->GetActiveData<BigTextTooltipData>();
  if (text && !tooltipLocale.empty()) text->BigTextLocale = tooltipLocale;
  _tooltipInstancer->SetTooltipActiveStatus(showsTooltip);
}

std::vector<Ref<FeatureLockView>> FeatureLocksStorage::Find(const std::string& id) {
  std::vector<Ref<FeatureLockView>> views;
  const auto [first, end] = initializedLocks.equal_range(id);
  for (auto entry = first; entry != end; ++entry) views.push_back(entry->second);
  return views;
}

void FeatureLocksStorage::ClearAll() {
  for (const auto& [id, view] : std::exchange(initializedLocks, {})) {
    if (view) view->Clear(/*removeFromStorage=*/false);
  }
}

}  // namespace Zendrik::Game
