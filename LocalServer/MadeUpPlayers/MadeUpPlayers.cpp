/*
 * Invents a fixed cast of computer-made players and picks opponents from it. The table holds only
 * names and chat lines; ids, power and looks are computed from each person's position in it, so
 * everybody is the same in every run. The list is built once, on first use, and stays sorted by
 * power, which the searches rely on. Two of them pick at random around or below a given power,
 * with the caller's random generator, and the caller can turn candidates down with a predicate.
 * The pointers and references they return stay valid until the program ends.
 */
#include "LocalServer/MadeUpPlayers/MadeUpPlayers.h"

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

// The id of the first person in People. The others follow without gaps, so the 48 entries have the
// ids 90001 to 90048, and FindMadeUpPlayer can turn an id back into an index.
constexpr std::int64_t FirstMadeUpId = 90'001;

// The part of a made-up player that is written by hand. InventPlayers derives the rest from the
// position in People, so inserting or moving an entry changes the id, avatar, power, gender and
// looks of everybody behind it. Only appending leaves the others as they are.
struct Person {
  const char* Name;
  TranslatedLine Lines[2];
};

// All made-up players, the weakest first. Men and women take turns. Names are not translated, so a line in the chat can
// only play on a name that Germans understand, too.
constexpr Person People[] = {
    {"Rusty",
     {{"Hello, survivors! Anybody out there?", "Hallo, Überlebende! Ist da draußen jemand?"},
      {"Out of energy again. See you in an hour.", "Wieder keine Energie. Bis in einer Stunde."}}},
    {"Juniper",
     {{"I named my chickens. Now I can't eat them.", "Seit die Hühner Namen haben, hungere ich."},
      {"My greenhouse is up! Tomatoes for all.", "Mein Gewächshaus steht! Tomaten für alle."}}},
    {"Oldie",
     {{"In my day, dice had only ones.", "Zu meiner Zeit hatten Würfel nur Einsen."},
      {"My knees say rain. They are always right.", "Meine Knie sagen Regen. Sie irren nie."}}},
    {"Pepper",
     {{"Three sixes in a row, then a zombie. Typical.", "Dreimal die Sechs, dann ein Zombie. Typisch."},
      {"Whoever built this road hates my boots.", "Diese Straße hasst meine Stiefel."}}},
    {"Bolt",
     {{"Tip: raise your bet when a chest is ahead.", "Tipp: Truhe voraus? Einsatz rauf!"},
      {"The generator runs. Only two fires this time.", "Der Generator läuft. Nur zwei Brände diesmal."}}},
    {"Marisol",
     {{"The radio has one song. I know it by heart.", "Das Radio kennt ein Lied. Ich jetzt auch."},
      {"I greet every rival. Some even greet back.", "Ich grüße alle. Manche grüßen sogar zurück."}}},
    {"Gus",
     {{"Does anybody else talk to their dice?", "Redet sonst noch jemand mit den Würfeln?"},
      {"Bean soup today, a surprise tomorrow. It's beans.", "Heute Bohnen. Morgen Überraschung: Bohnen."}}},
    {"Wren",
     {{"Left or right at the fork? I always go left.", "Links oder rechts? Ich gehe immer links."},
      {"Found a shortcut. It was not shorter.", "Abkürzung gefunden. Sie war nicht kürzer."}}},
    {"Kofi",
     {{"I still need one card for my album.", "Mir fehlt noch eine Karte für mein Album."},
      {"The same card four times today. Four times!", "Heute viermal dieselbe Karte. Viermal!"}}},
    {"Dottie",
     {{"A raccoon took my lunch. He looked hungry.", "Ein Waschbär aß mein Essen. Er sah dünn aus."},
      {"I'm knitting the boss a scarf. Maybe he's cold.", "Ich stricke dem Boss einen Schal. Ihm ist kalt."}}},
    {"Tin Can Dan",
     {{"300 empty cans. Best alarm there is.", "300 leere Dosen. Der beste Alarm."},
      {"Peaches for years, and no can opener.", "Pfirsiche für Jahre. Kein Dosenöffner."}}},
    {"Yuki",
     {{"So quiet on the road tonight. I don't trust it.", "So still heute auf der Straße. Verdächtig."},
      {"All daily quests done before breakfast!", "Alle Tagesaufgaben vor dem Frühstück erledigt!"}}},
    {"Moose",
     {{"Good luck on the road, everybody!", "Viel Glück auf dem Weg, ihr alle!"},
      {"I hugged a cactus. Don't ask.", "Ich habe einen Kaktus umarmt. Fragt nicht."}}},
    {"Clementine",
     {{"My tent has a balcony now. It's a hole.", "Mein Zelt hat einen Balkon. Also ein Loch."},
      {"A one. Just what I needed, for once!", "Eine Eins. Ausnahmsweise genau richtig!"}}},
    {"Ravi",
     {{"I did the maths: the dice owe me eleven sixes.", "Die Würfel schulden mir noch elf Sechsen."},
      {"New boots, same old me.", "Neue Stiefel, immer noch ich."}}},
    {"Sparrow",
     {{"A light on the hill! Somebody else is awake.", "Licht auf dem Hügel! Da ist jemand wach."},
      {"Zombies are slow. So am I before my coffee.", "Zombies sind träge. Ich vorm Kaffee auch."}}},
    {"Big Lou",
     {{"Dinner at my place! Bring chairs. And dinner.", "Essen bei mir! Bringt Stühle mit. Und Essen."},
      {"They took my supplies, not my socks. Rude.", "Vorräte weg, Socken noch da. Unhöflich."}}},
    {"Imani",
     {{"Taught my neighbour to shoot. Lost a window.", "Mein Nachbar lernt schießen. Ein Fenster fehlt."},
      {"From up here the world looks almost whole.", "Von hier oben sieht die Welt fast heil aus."}}},
    {"Fennel",
     {{"Mushroom tip: if it glows, don't lick it.", "Pilztipp: Was leuchtet, leckt man nicht ab."},
      {"Raiders came, and shut the gate. Thanks?", "Räuber waren da. Das Tor ist zu. Danke?"}}},
    {"Mama Bea",
     {{"Have you eaten? You look thin on the map.", "Esst ihr auch? Auf der Karte seid ihr dünn."},
      {"Helmets on, dears. They start at the top.", "Helme auf, ihr Lieben. Sie fangen oben an."}}},
    {"Diego",
     {{"Who raided my base? I had just fixed that!", "Wer hat mich überfallen? Das war ganz neu!"},
      {"Took my revenge. He had my toaster!", "Rache genommen. Er hatte meinen Toaster!"}}},
    {"Nettle",
     {{"My trap caught a raider today. And my foot.", "Die Falle fing einen Räuber. Und meinen Fuß."},
      {"Never trust a tidy backpack.", "Traut nie einem ordentlichen Rucksack."}}},
    {"Solo",
     {{"Found a friend. I need a new name.", "Freund gefunden. Neuer Name gesucht."},
      {"Walked all day. Same petrol station.", "Weit gelaufen. Dieselbe Tankstelle."}}},
    {"Freya",
     {{"The boss fell to my last shot. I'm still shaking!", "Der letzte Schuss traf den Boss. Ich zittere!"},
      {"Cold night, good fire, bad singing.", "Kalte Nacht, gutes Feuer, schlechter Gesang."}}},
    {"Hank",
     {{"Rolled a six. One step past the chest.", "Eine Sechs. Ein Schritt zu weit für die Truhe."},
      {"My truck starts again! It stops again, too.", "Mein Laster fährt wieder! Und steht wieder."}}},
    {"Mei",
     {{"Page full! Energy for everybody. I mean, for me.", "Albumseite voll! Energie für alle. Also, für mich."},
      {"Paint your base yellow. Zombies hate it. I think.", "Malt alles gelb. Zombies hassen das. Glaube ich."}}},
    {"Houdini",
     {{"No door is locked. Some just haven't met me.", "Tür zu? Die kennt mich nur noch nicht."},
      {"Three of a kind in the vault. What a heist!", "Drei Gleiche im Tresor. Was für ein Raubzug!"}}},
    {"Olive",
     {{"Finally finished my garden. Worth every crate.", "Mein Garten ist fertig. Er war jede Kiste wert."},
      {"The bees are back! They don't mind zombies.", "Die Bienen sind da! Zombies stören sie nicht."}}},
    {"Sergei",
     {{"The last boss hits hard. Upgrade your weapon.", "Der letzte Boss haut zu. Waffe verbessern!"},
      {"Tea is ready. Bring cups, mine has a hole.", "Tee! Bringt Tassen mit, meine hat ein Loch."}}},
    {"Foxglove",
     {{"Zombies hate my perfume. Everybody does.", "Zombies hassen mein Parfüm. Ich auch."},
      {"We shared a crate. My rival even waved.", "Kiste geteilt. Mein Rivale hat gewinkt."}}},
    {"Doc Pickle",
     {{"Doctor's orders: a boss a day, after meals.", "Rezept: ein Boss am Tag, nach dem Essen."},
      {"Looking for the cure. So far: a pickle.", "Heilmittel gesucht. Gefunden: eine Gurke."}}},
    {"Zara",
     {{"Second in the pie contest. We were two.", "Zweite im Kuchenbacken. Von zweien."},
      {"Counted my crates twice. One more than before!", "Kisten zweimal gezählt. Eine mehr als vorher!"}}},
    {"Flint",
     {{"Smoke on the horizon? Don't worry, I'm cooking.", "Rauch am Horizont? Keine Sorge, ich koche nur."},
      {"Saved energy all night. Gone in five minutes.", "Nachts Energie gespart, morgens verwürfelt."}}},
    {"Ingrid",
     {{"My boat is done. Now for one that floats.", "Mein Boot ist fertig. Nun eins, das schwimmt."},
      {"Fish soup. Day nine.", "Fischsuppe. Tag neun."}}},
    {"Tariq",
     {{"My people are back. More supplies than hands.", "Meine Leute sind da. Mehr Vorräte als Hände."},
      {"A rival stopped me today. To ask for directions.", "Ein Rivale hielt mich an. Er suchte den Weg."}}},
    {"Bramble",
     {{"Fence up, gate shut, key inside. Oh.", "Zaun steht, Tor zu, Schlüssel drinnen. Oh."},
      {"Don't fight angry. Fight with a big weapon.", "Wut gewinnt nicht. Große Waffen gewinnen."}}},
    {"Captain Ed",
     {{"Wind: north-west. Zombies: everywhere.", "Wind aus Nordwest, Zombies von überall."},
      {"A captain never leaves his ship. It left me.", "Ich blieb an Bord. Das Schiff blieb nicht."}}},
    {"Noor",
     {{"Slept in a real bed again. Heavenly.", "Wieder in einem Bett geschlafen. Herrlich!"},
      {"I've read every book here. Now I'm writing one.", "Alle Bücher gelesen. Jetzt schreibe ich eins."}}},
    {"Grizzly",
     {{"Arm-wrestled a zombie. I kept the arm.", "Armdrücken mit Zombie. Arm behalten."},
      {"Who ate my honey?", "Wer hat meinen Honig gegessen?"}}},
    {"Rosalind",
     {{"It's the end of the world. I'm overdressed.", "Weltuntergang, und ich bin zu schick."},
      {"My rival shot first. I shot last.", "Sie schoss zuerst. Ich schoss zuletzt."}}},
    {"Anders",
     {{"Sawed, hammered, painted, raided.", "Gesägt, gehämmert, gestrichen, überfallen."},
      {"Three screws left. The tower stands anyway.", "Drei Schrauben übrig. Der Turm steht doch."}}},
    {"Vesper",
     {{"No street lamps any more, but so many stars.", "Keine Laternen mehr, aber so viele Sterne."},
      {"Never roll dice with a man with a scythe.", "Würfelt nie mit einem, der eine Sense trägt."}}},
    {"Iron Joe",
     {{"Worked out all morning. The dumbbell won.", "Ich gegen die Hantel. Die Hantel gewann."},
      {"Only one more boss, I said four bosses ago.", "Nur noch ein Boss, sagte ich vor vier Bossen."}}},
    {"Calamity",
     {{"If you hear a bang soon: I planned that.", "Wenn es gleich kracht: Das ist so geplant."},
      {"My traps are too good. I can't get home.", "Die Fallen sind zu gut. Ich kann nicht heim."}}},
    {"Mateo",
     {{"The grill is hot! Guests welcome, zombies not.", "Der Grill ist heiß! Gäste ja, Zombies nein."},
      {"Highest bet, lowest roll. Don't ask.", "Höchster Einsatz, kleinster Wurf. Fragt nicht."}}},
    {"Storm",
     {{"Lightning hit my fence. Now it's electric.", "Mein Zaun hat jetzt Strom. Danke, Blitz."},
      {"Nothing stops me. But red lights. Old habit.", "Mich hält nichts auf. Nur rote Ampeln."}}},
    {"Mr President",
     {{"I promise you: fewer zombies by spring!", "Versprochen: bald weniger Zombies!"},
      {"Cabinet meeting tonight. Present: me.", "Kabinettssitzung. Anwesend: ich."}}},
    {"Queenie",
     {{"My throne is a lawn chair, and it suits me.", "Mein Thron ist ein Gartenstuhl. Passt!"},
      {"It's lonely at the top of the list. Come up!", "An der Spitze ist es einsam. Kommt rauf!"}}},
};

// Neighbours in the list mostly get different colours, and each hair colour occurs with each skin colour.
int HairColorOf(int number) {
  constexpr int colors = 6;
  // Times 5 is the same as minus 1 here, so the colour goes down by one from person to person: 1,
  // 0, 5, 4, 3, 2. Without number / colors, this row would repeat every six people, and as skin
  // colours repeat every three, each hair colour would be tied to one skin colour. The shift by
  // one per row breaks that tie. Its price is that numbers 5 and 6 both get colour 2.
  return (number * 5 + number / colors + 1) % colors;
}

// Made-up players who follow each other in the list look different.
std::vector<MadeUpPlayer> InventPlayers() {
  // The looks are remainders of these counts, so each index runs from 0 to the count minus 1.
  constexpr int skinColors = 3, hairStylesOfMen = 5, hairStylesOfWomen = 7, beardStyles = 8;
  const auto toByte = [](int value) { return static_cast<std::uint8_t>(value); };

  std::vector<MadeUpPlayer> people;
  // Kept as a fraction from one person to the next, and cut to a whole number only in the copy
  // that is stored. The list starts with 70, 75, 81, 88. Going on from the stored 81 would give 87
  // instead.
  double power = 70;  // of the weakest made-up player
  for (const auto& [name, lines] : People) {
    // The size before the new person is added, so it counts from 0.
    const int number = static_cast<int>(people.size());
    const bool isMan = number % 2 == 0;
    // Numbers 6 and 7 are both 3: the fourth man and the fourth woman. With number itself, which
    // is even for all men, the beard formula below would only reach the even styles. As it is, men
    // go through all eight beards before one returns, and since their hair repeats after five, no
    // two of the 24 men share both beard and hair style.
    const int numberOfGender = number / 2;  // counts the men and the women apart
    people.push_back({.PublicId = FirstMadeUpId + number,
                      .Name = name,
                      .Avatar = fmt::format("bot_avatar_{}", number),
                      .Power = static_cast<std::int64_t>(power),
                      .Gender = isMan ? GenderType::Male : GenderType::Female,
                      .SkinColor = toByte(number % skinColors),
                      .HairColor = toByte(HairColorOf(number)),
                      .HairStyle = toByte(numberOfGender % (isMan ? hairStylesOfMen : hairStylesOfWomen)),
                      .BeardStyle = toByte(isMan ? numberOfGender * 3 % beardStyles : 0),  // 0, 3, 6, 1 and so on
                      .Lines = lines});
    // The factor has to stay above 1, as nothing sorts the list afterwards and the searches by
    // power need it in ascending order. The last of the 48 ends up at 2606.
    power *= 1.08;  // the next made-up player is 8 % more powerful
  }
  return people;
}

}  // namespace

// Writes who the player is, but not how they look: that is left to WriteLooks.
void MadeUpPlayer::WriteUserInfo(UserInfoData& info) const {
  info.PublicId.SetValue(PublicId);
  info.Set(Name, Avatar, Power);
}

void MadeUpPlayer::WriteLooks(CharacterCustomizeData& looks) const {
  const Genders& genders = GenderDescription::Enum();
  // A skin would hide everything else that they wear, so made-up players have none.
  looks.SelectedSkin.Description.SetValue(nullptr);
  looks.SelectedBackpackSkin.Description.SetValue(nullptr);
  // The gender and the hair style belong together, because InventPlayers gives men styles from 0
  // to 4 and women styles from 0 to 6.
  looks.SelectedGender.SetValue(Gender == GenderType::Male ? &genders.Male : &genders.Female);
  looks.SkinColorIndex.SetValue(SkinColor);
  looks.HairColorIndex.SetValue(HairColor);
  looks.SetHairStyleIndex(HairStyle);
  looks.BeardStyle.SetValue(BeardStyle);
}

// The list is made by the first call and never changed afterwards. That is why the functions below
// can hand out pointers and references into it, and why the span can be kept.
std::span<const MadeUpPlayer> MadeUpPlayers() {
  static const std::vector<MadeUpPlayer> people = InventPlayers();
  return people;
}

// The ids of the made-up players are consecutive numbers.
const MadeUpPlayer* FindMadeUpPlayer(std::int64_t publicId) {
  // For example, 90001 becomes 0 and 90048 becomes 47. The number is signed, so smaller ids turn
  // negative and fail the check below, as 90049 does at the other end.
  const std::int64_t number = publicId - FirstMadeUpId;
  const bool isMadeUp = number >= 0 && number < std::ssize(MadeUpPlayers());
  return isMadeUp ? &MadeUpPlayers()[static_cast<std::size_t>(number)] : nullptr;
}

// Picks one of the seven people around this power, each with the same chance unless the one met
// last is among them. It takes exactly one number from luck. There is no failure: however low or
// high the power is, somebody is returned.
const MadeUpPlayer& MadeUpPlayerNear(std::int64_t power, std::mt19937_64& luck, std::int64_t lastMetId) {
  constexpr std::ptrdiff_t choices = 7;
  const std::span<const MadeUpPlayer> all = MadeUpPlayers();
  // The first person who is at least as powerful, so equal power counts as stronger here. If
  // everybody is weaker, this is the size of the list.
  const std::ptrdiff_t firstStronger = std::ranges::lower_bound(all, power, {}, &MadeUpPlayer::Power) - all.begin();
  // The made-up players are sorted by power. Choose among four weaker and three stronger ones. At the ends of the list,
  // choose among the first seven or the last seven.
  const std::ptrdiff_t first = std::clamp<std::ptrdiff_t>(firstStronger - 4, 0, std::ssize(all) - choices);
  const std::span<const MadeUpPlayer> near = all.subspan(static_cast<std::size_t>(first), choices);

  const std::size_t choice = luck() % choices;
  const bool wasMetLast = near[choice].PublicId == lastMetId;  // the player should meet somebody else
  // The neighbour can't be the one met last, too, since ids are unique. After the seventh comes
  // the first again, which keeps the index in range. The neighbour takes over the chance of the
  // one who is skipped, so it is twice as likely as the others.
  return wasMetLast ? near[(choice + 1) % choices] : near[choice];
}

// Draws people until one suits, looking a little higher after each refusal. The draws are random
// and can hit the same person again, so a null result means that none of the 40 drawn suited, not
// that nobody in the list does. The number of values taken from luck depends on how many tries it
// needs.
const MadeUpPlayer* FindMadeUpPlayerNear(std::int64_t power, std::mt19937_64& luck,
                                         const std::function<bool(const MadeUpPlayer&)>& suits,
                                         std::int64_t lastMetId) {
  constexpr int tries = 40;
  for (int i = 0; i < tries; ++i) {
    const MadeUpPlayer& person = MadeUpPlayerNear(power, luck, lastMetId);
    if (suits(person)) return &person;
    // A power of 100 goes on with 106, 112 and 119. As this is a whole-number division, a power
    // below 16 doesn't grow, and all tries stay among the seven weakest. The parameter is a copy,
    // so the caller's value is untouched.
    power += power / 16;  // go on with others, who are about 6 % more powerful
  }
  return nullptr;
}

// Goes through the list itself instead of drawing blindly, so a null result means that nobody at
// all suits. The limit is a preference: if all who suit are above it, the weakest of them is
// returned.
const MadeUpPlayer* FindMadeUpPlayerUpTo(std::int64_t power, std::mt19937_64& luck,
                                         const std::function<bool(const MadeUpPlayer&)>& suits) {
  constexpr std::size_t choices = 3;
  std::vector<const MadeUpPlayer*> suitable;
  for (const MadeUpPlayer& person : MadeUpPlayers()) {  // begins with the weakest
    // Whoever follows is too strong as well. So stop, unless nobody has suited yet: then the next who does is taken.
    const bool isTooStrong = person.Power > power;
    // With a power of 100 and nobody refused, the first five are collected, up to 95, and the loop
    // ends at 102. With a power of 50, even the first person is too strong but is still asked;
    // once somebody is taken, the next person ends the loop.
    if (isTooStrong && !suitable.empty()) break;
    if (suits(person)) suitable.push_back(&person);
  }
  // This also keeps the remainder below from dividing by zero. Nothing is drawn from luck in this
  // case.
  if (suitable.empty()) return nullptr;
  // Draw one of the three strongest who suit.
  const std::size_t fromEnd = luck() % std::min(choices, suitable.size());
  // The strongest stand at the end, so 0 picks the very strongest. Of 70, 75, 81, 88 and 95, the
  // choice is among 95, 88 and 81.
  return suitable[suitable.size() - 1 - fromEnd];
}

// A negative amount counts as 0, so the result can be used as the starting power of a search: in
// FindMadeUpPlayerNear, a negative one would sink with each try instead of rising.
std::int64_t PowerOf(const IUser& user) {
  return std::max<std::int64_t>(0, user.GetStat("power").GetAmount());
}

}  // namespace LocalServer
