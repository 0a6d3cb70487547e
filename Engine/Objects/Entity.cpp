#include "Engine/Objects/Entity.h"

#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Engine {
namespace {

// The number in slot 0 of the LifeTable, which belongs to no entity. Empty references look into this slot. They have
// the number 0, so the two numbers never match.
constexpr std::uint32_t Nobody = 2;
std::uint32_t noLives[] = {Nobody};

// The table that says which entities exist; Entity::Life explains it.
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

// Points to the numbers in the LifeTable, so that references can read them quickly. Until the first entity is made, it
// points to a table that only has slot 0.
std::uint32_t* Entity::Life::Numbers = noLives;

// Enters the new entity into the table by which references know whether it exists. It gets a free slot, or a new one.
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

// Changes the number in the slot of this entity. The next entity in the slot gets the new number, so references to this
// entity don't point to it.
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
