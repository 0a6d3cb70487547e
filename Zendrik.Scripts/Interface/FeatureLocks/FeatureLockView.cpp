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

std::multimap<std::string, Ref<FeatureLockView>> initializedLocks;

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

Framework::Awaiter<> FeatureLockView::Load(Shared::IUser& user) {
  Ref<FeatureLockViewDescription> look;
  if (!_featureLockId.empty()) {
    look = co_await ViewDescriptionManager::GetViewDescription<FeatureLockViewDescription>(_featureLockId);
  }
  if (look) {
    if (look->Settings) _behaviour = look->Settings->BuildBehaviour(user);
    ViewDescriptionManager::Release(look);
    _initialized = true;
    initializedLocks.emplace(_featureLockId, this);
  } else if (!_featureLockId.empty()) {
    Engine::Logger::LogError(
        "Not found view description for feature lock with id '" + _featureLockId + "'. Button will be available", this);
  }
  RevertCustomState();
}

void FeatureLockView::Clear(bool removeFromStorage) {
  _loading.Stop();
  _changes = {};
  _behaviour.reset();
  _initialized = false;
  if (removeFromStorage)
    std::erase_if(initializedLocks, [&](const auto& one) { return !one.second || one.second == this; });
}

void FeatureLockView::OnDestroyed() {
  Clear();
  UIView::OnDestroyed();
}

void FeatureLockView::ActivateCustomState(int state, const std::string& tooltipLocale) {
  _changes = {};
  Apply(state, true, tooltipLocale);
}

void FeatureLockView::RevertCustomState() {
  _changes = {};
  if (_behaviour)
    _changes = _behaviour->Unlocked.Changed.Listen(Framework::On<&FeatureLockView::OnUnlockedChanged>(this));
  OnUnlockedChanged(false, !_behaviour || _behaviour->Unlocked.Value());
}

void FeatureLockView::OnUnlockedChanged(const bool&, const bool& isUnlocked) {
  const bool isAvailable = isUnlocked != _reverseState;
  Apply(isAvailable ? 1 : 0, !isAvailable, _behaviour ? _behaviour->GetTooltipLocale() : "");
}

void FeatureLockView::Apply(int state, bool tells, const std::string& tooltipLocale) {
  if (!_stateGroup) _stateGroup = Owner().Find<DataBinding::StateGroup>();
  if (!_tooltipInstancer) _tooltipInstancer = Owner().FindInChildren<TooltipInstancer>(Engine::Search::All);
  _stateGroup->SetState(state);
  if (!_tooltipInstancer) return;
  auto* const text = _tooltipInstancer->GetActiveData<BigTextTooltipData>();
  if (text && !tooltipLocale.empty()) text->BigTextLocale = tooltipLocale;
  _tooltipInstancer->SetTooltipActiveStatus(tells);
}

std::vector<Ref<FeatureLockView>> FeatureLocksStorage::Find(const std::string& id) {
  std::vector<Ref<FeatureLockView>> views;
  for (auto [one, end] = initializedLocks.equal_range(id); one != end; ++one) views.push_back(one->second);
  return views;
}

void FeatureLocksStorage::ClearAll() {
  for (const auto& [id, view] : std::exchange(initializedLocks, {})) {
    if (view) view->Clear(false);
  }
}

}  // namespace Zendrik::Game
