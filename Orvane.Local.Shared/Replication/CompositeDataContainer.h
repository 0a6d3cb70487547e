#pragma once

#include <span>

#include "Orvane.Framework/Replication/PrimitiveData.h"

namespace Zendrik::Shared {

// The base of CompositeDataContainer, which is explained below. It doesn't know the class of its record.
class BaseDataContainer : public Framework::Replication::CompositeData {
 public:
  // The class of the record: 0 for the first class in the list of kinds, 1 for the second one, and so on.
  Framework::Replication::IntData Type{*this, "type", 0, Framework::Replication::MaxInt};

 protected:
  using Build = std::unique_ptr<IData> (*)();

  explicit BaseDataContainer(std::span<const Build> kinds) : _record(*this, kinds) {}
  IData& Record() const { return _record.Get(); }

 private:
  // Creates the record when it is first needed. Type must be set before that, because it decides the record's class.
  class Lazy final : public IData {
   public:
    Lazy(BaseDataContainer& container, std::span<const Build> kinds) : _type(container.Type), _kinds(kinds) {
      Enter(container, "data");
    }

    // Throws an IndexError if there is no class for this Type.
    IData& Get() const;

    void WriteBinary(Framework::BinaryWriteStream& stream) const override;
    Framework::IValue WriteValue() const override;
    bool TryReadBinary(Framework::BinaryReadStream& stream, Framework::Replication::BinaryForm form) override;
    bool TryReadValue(const Framework::IValue& value) override;
    void Observe(Framework::Replication::DataObserver& observer) override;

   private:
    IData* Find() const;

    const Framework::Replication::IntData& _type;
    std::span<const Build> _kinds;
    mutable std::unique_ptr<IData> _record;
  };

  Lazy _record;
};

// Holds a record that may be of one of several kinds, such as the different news in a clan's history. All kinds derive
// from T:
//
//   using ShapeContainer = CompositeDataContainer<ShapeData, CircleData, SquareData>;
//
//   ShapeContainer shape;
//   shape.Type.SetValue(1);
//   shape.Data();  // a SquareData
//
// Set Type before the first call of Data. After that call, the record stays of the same kind. Records are stored with
// the position of their kind in this list, so a new kind goes to its end.
template <class T, class... Kinds>
class CompositeDataContainer : public BaseDataContainer {
 public:
  CompositeDataContainer() : BaseDataContainer(_builds) {}

  // Throws an IndexError if there is no kind for Type.
  T& Data() const { return static_cast<T&>(Record()); }

 private:
  static constexpr Build _builds[] = {[]() -> std::unique_ptr<IData> { return std::make_unique<Kinds>(); }...};
};

}  // namespace Zendrik::Shared
