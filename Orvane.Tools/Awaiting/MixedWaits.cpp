/*
 * Combines several waits into one that an AwaitComponent keeps. Triggers are first turned into
 * models, and the combined model then owns these and listens to their Completed events.
 */
#include "Orvane.Tools/Awaiting/MixedWaits.h"

#include <algorithm>

namespace Tools {
namespace {

Awaiting::Models ModelsOfTriggers(std::initializer_list<const Trigger*> triggers) {
  Awaiting::Models models;
  // Each model listens from its creation on, so calls count from here, even before the combined
  // model exists.
  for (const Trigger* trigger : triggers) models.push_back(CreateAwaitModel(*trigger));
  return models;
}

}  // namespace

OrAwaitModel::OrAwaitModel(std::vector<std::unique_ptr<IDisposeModel<>>> models) : _models(std::move(models)) {
  const bool isOneCompleted = std::ranges::any_of(_models, [](const auto& model) { return model->IsCompleted(); });
  if (isOneCompleted) {
    // No subscriptions are made in this case, so OnCompleted can't complete the model a second
    // time.
    CallComplete();
    return;
  }
  for (const auto& model : _models) {
    _subscriptions.push_back(model->Completed.Listen(Framework::On<&OrAwaitModel::OnCompleted>(this)));
  }
}

void OrAwaitModel::Dispose() {
  // Comes before the base call, because a handler of Disposed may destroy this object.
  _subscriptions.clear();
  IDisposeModel<>::Dispose();
}

void OrAwaitModel::OnCompleted() {
  _subscriptions.clear();  // the other models may complete later
  // Must stay last, because a handler or a resumed coroutine may destroy this model.
  CallComplete();
}

Awaiting::Models Awaiting::ModelsOf(std::unique_ptr<IDisposeModel<>> first, std::unique_ptr<IDisposeModel<>> second) {
  // An initializer list would only give const access to its elements, and a unique_ptr can't be
  // moved out of that.
  Models models;
  models.push_back(std::move(first));
  models.push_back(std::move(second));
  return models;
}

IDisposeModel<>& Awaiting::WaitAll(AwaitComponent& component, Models models) {
  return component.Create(std::make_unique<AndAwaitModel>(std::move(models)));
}

IDisposeModel<>& Awaiting::WaitAny(AwaitComponent& component, Models models) {
  return component.Create(std::make_unique<OrAwaitModel>(std::move(models)));
}

// Repeated calls of one trigger count once: for triggers A and B, the calls A, A, B complete the
// wait at B. An empty list completes it at once.
IDisposeModel<>& WaitAllTriggers(AwaitComponent& component, std::initializer_list<const Trigger*> triggers) {
  return Awaiting::WaitAll(component, ModelsOfTriggers(triggers));
}

IDisposeModel<>& WaitAnyTriggers(AwaitComponent& component, std::initializer_list<const Trigger*> triggers) {
  return Awaiting::WaitAny(component, ModelsOfTriggers(triggers));
}

}  // namespace Tools
