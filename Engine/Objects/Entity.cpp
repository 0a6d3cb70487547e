#include "Engine/Objects/Entity.h"

#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Engine {
namespace {

// Slot 0 of the LifeTable belongs to no entity, and always holds this number. An empty reference looks into slot 0 and
// expects the number 0 there. It finds a 2, and so knows that it is empty.
constexpr std::uint32_t Nobody = 2;
std::uint32_t noLives[] = {Nobody};

// Entity::Life explains this table.
struct LifeTable {
  std::vector<std::uint32_t> Numbers{Nobody};
  std::vector<std::uint32_t> Free;  // the slots that belong to nobody now
};
// Never destroyed: entities may outlive every static object.
LifeTable& Lives() {
  static LifeTable& table = *new LifeTable;
  return table;
}

}  // namespace

// Before the first entity is made, there is only slot 0, which empty references use.
std::uint32_t* Entity::Life::Numbers = noLives;

// Each entity has a slot in the LifeTable, with a number that changes when the entity is destroyed. By this, references
// find out whether the entity still exists. Its slot is used again.
Entity::Entity() {
  LifeTable& lives = Lives();
  if (lives.Free.empty()) {
    _life.Slot = static_cast<std::uint32_t>(lives.Numbers.size());
    lives.Numbers.push_back(0);
    Life::Numbers = lives.Numbers.data();  // the table may have moved
  } else {
    _life.Slot = lives.Free.back();
    lives.Free.pop_back();
  }
  _life.Number = lives.Numbers[_life.Slot];
}

// The slot gets a new number, which the next entity in it will have. References to this entity still have the old
// number, so they never refer to the next one.
Entity::~Entity() {
  Life::Numbers[_life.Slot] = _life.Number + 2;
  Lives().Free.push_back(_life.Slot);
}

void Entity::MarkDestroyed() {
  Life::Numbers[_life.Slot] = _life.Number + 1;
}

Framework::Promises::WaiterList& Entity::Coroutines() const {
  if (!_coroutines) _coroutines = std::make_unique<Framework::Promises::WaiterList>();
  return *_coroutines;
}

void AnyRef::ThrowAbsent(const std::type_info& type) {
  throw Framework::InvalidOperationError("The " + Framework::TypeName(type) + " referred to is absent.");
}

std::string ToText(const Entity& entity) {
  return entity.Name() + " (" + Framework::TypeName(typeid(entity)) + ")";
}

}  // namespace Engine
