#pragma once

#include <span>

#include "Orvane.Framework/Replication/PrimitiveData.h"

namespace Zendrik::Shared {

class BaseDataContainer : public Framework::Replication::CompositeData {
 public:
  // The number of the record's kind.
  Framework::Replication::IntData Type{*this, "type", 0, Framework::Replication::MaxInt};

 protected:
  using Build = std::unique_ptr<IData> (*)();

  explicit BaseDataContainer(std::span<const Build> kinds) : _record(*this, kinds) {}
  IData& Record() const { return _record.Get(); }

 private:
  // Stands for the record, which is made when it is first needed.
  class Lazy final : public IData {
   public:
    Lazy(BaseDataContainer& container, std::span<const Build> kinds) : _type(container.Type), _kinds(kinds) {
      Enter(container, "data");
    }
    IData& Get() const;

    void WriteBinary(Framework::BinaryWriteStream& stream) const override;
    Framework::IValue WriteValue() const override;
    bool TryReadBinary(Framework::BinaryReadStream& stream, Framework::Replication::BinaryForm form) override;
    bool TryReadValue(const Framework::IValue& value) override;
    void Observe(Framework::Replication::DataObserver& observer) override;

   private:
    // None for a kind that isn't known.
    IData* Find() const;

    const Framework::Replication::IntData& _type;
    std::span<const Build> _kinds;
    mutable std::unique_ptr<IData> _record;
  };

  Lazy _record;
};

// A record of one of several kinds, all of which derive from T. Their order is part of the format:
//
//   using ShapeContainer = CompositeDataContainer<ShapeData, CircleData, SquareData>;
//
// The type is set before the data is first asked for; from then on the record stays of that kind.
template <class T, class... Kinds>
class CompositeDataContainer : public BaseDataContainer {
 public:
  CompositeDataContainer() : BaseDataContainer(_builds) {}

  // IndexError while the type is none of the kinds.
  T& Data() const { return static_cast<T&>(Record()); }

 private:
  static constexpr Build _builds[] = {[]() -> std::unique_ptr<IData> { return std::make_unique<Kinds>(); }...};
};

}  // namespace Zendrik::Shared
