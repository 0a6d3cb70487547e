#include "LocalServer/Rivals/Rivals.h"

#include <fmt/format.h>

#include <algorithm>
#include <vector>

#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

constexpr std::int64_t FirstRivalId = 90'001;

// A man and a woman in turn.
constexpr const char* RivalNames[] = {
    "Rusty",   "Juniper", "Old Tom",     "Pepper",   "Bolt",       "Marisol",    "Gus",        "Wren",
    "Kofi",    "Dottie",  "Tin Can Dan", "Yuki",     "Moose",      "Clementine", "Ravi",       "Sparrow",
    "Big Lou", "Imani",   "Fennel",      "Aunt Bea", "Diego",      "Nettle",     "Two Boots",  "Freya",
    "Hank",    "Mei",     "Crowbar",     "Olive",    "Sergei",     "Foxglove",   "Doc Pickle", "Zara",
    "Flint",   "Ingrid",  "Tariq",       "Bramble",  "Captain Ed", "Noor",       "Grizzly",    "Rosalind",
    "Anders",  "Vesper",  "Iron Joe",    "Calamity", "Mateo",      "Storm",      "The Mayor",  "Queenie"};

std::vector<Rival> MakeCast() {
  std::vector<Rival> cast;
  double power = 70;
  for (const char* name : RivalNames) {
    const int i = static_cast<int>(cast.size());
    const bool isMan = i % 2 == 0;
    const auto look = [](int number) { return static_cast<std::uint8_t>(number); };
    cast.push_back({FirstRivalId + i, name, fmt::format("bot_avatar_{}", i), static_cast<std::int64_t>(power),
                    isMan ? GenderType::Male : GenderType::Female, look(i % 3), look((i * 5 + i / 6 + 1) % 6),
                    look(isMan ? i / 2 % 5 : i / 2 % 7), look(isMan ? i / 2 * 3 % 8 : 0)});
    power *= 1.08;
  }
  return cast;
}

}  // namespace

void Rival::WriteCard(UserInfoData& card) const {
  card.PublicId.SetValue(PublicId);
  card.Set(Name, Avatar, Power);
}

void Rival::WriteLooks(CharacterCustomizeData& looks) const {
  const Genders& genders = GenderDescription::Enum();
  looks.SelectedSkin.Description.SetValue(nullptr);
  looks.SelectedBackpackSkin.Description.SetValue(nullptr);
  looks.SelectedGender.SetValue(Gender == GenderType::Male ? &genders.Male : &genders.Female);
  looks.SkinColorIndex.SetValue(SkinColor);
  looks.HairColorIndex.SetValue(HairColor);
  looks.SetHairStyleIndex(HairStyle);
  looks.BeardStyle.SetValue(BeardStyle);
}

std::span<const Rival> Rivals() {
  static const std::vector<Rival> cast = MakeCast();
  return cast;
}

const Rival* FindRival(std::int64_t publicId) {
  if (publicId < FirstRivalId || publicId >= FirstRivalId + std::ssize(Rivals())) return nullptr;
  return &Rivals()[static_cast<std::size_t>(publicId - FirstRivalId)];
}

const Rival& RivalNear(std::int64_t power, std::mt19937_64& luck, std::int64_t lastId) {
  constexpr std::ptrdiff_t choices = 7;
  const std::span<const Rival> cast = Rivals();
  const std::ptrdiff_t next = std::ranges::lower_bound(cast, power, {}, &Rival::Power) - cast.begin();
  const std::ptrdiff_t first = std::clamp<std::ptrdiff_t>(next - 4, 0, std::ssize(cast) - choices);
  const std::span<const Rival> near = cast.subspan(static_cast<std::size_t>(first), choices);
  const std::size_t choice = luck() % choices;
  return near[choice].PublicId == lastId ? near[(choice + 1) % choices] : near[choice];
}

std::int64_t PowerOf(const IUser& user) {
  return std::max<std::int64_t>(0, user.GetStat("power").GetAmount());
}

}  // namespace LocalServer
