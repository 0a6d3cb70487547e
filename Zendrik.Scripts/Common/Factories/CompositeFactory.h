#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Zendrik::Game {

// Creates a target from a source, such as a view from a model. Each factory knows only one kind of source, and returns
// null for all others.
template <class TSource, class TTarget>
class IConcreteFactory {
 public:
  virtual ~IConcreteFactory() = default;
  virtual std::unique_ptr<TTarget> TryCreate(const TSource& source) const = 0;
};

// Asks its factories one after the other.
template <class TSource, class TTarget>
class CompositeFactory : public IConcreteFactory<TSource, TTarget> {
 public:
  using Factories = std::vector<const IConcreteFactory<TSource, TTarget>*>;

  explicit CompositeFactory(Factories factories) : _factories(std::move(factories)) {}

  std::unique_ptr<TTarget> TryCreate(const TSource& source) const override {
    for (const auto* factory : _factories) {
      if (auto target = factory->TryCreate(source)) return target;
    }
    return CreateDefault(source);
  }
  std::unique_ptr<TTarget> Create(const TSource& source) const {
    if (auto target = TryCreate(source)) return target;
    throw Framework::Error("Can't find factory for " + GetExceptionString(source));
  }

 protected:
  // Called if none of the factories knows this kind of source.
  virtual std::unique_ptr<TTarget> CreateDefault(const TSource& /*source*/) const { return nullptr; }
  // For the error message of Create.
  virtual std::string GetExceptionString(const TSource& source) const { return Framework::TypeName(typeid(source)); }

 private:
  Factories _factories;
};

}  // namespace Zendrik::Game
