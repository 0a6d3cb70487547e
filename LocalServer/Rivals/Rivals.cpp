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

struct Person {
  const char* Name;
  RivalLine Lines[2];
};

// A man and a woman in turn.
constexpr Person People[] = {
    {"Rusty",
     {{"Hello, survivors! Anybody out there?", "Hallo, Überlebende! Ist da draußen jemand?"},
      {"Out of energy again. See you in an hour.", "Schon wieder keine Energie. Bis in einer Stunde."}}},
    {"Juniper",
     {{"I gave my chickens names. Now I can't eat them.",
       "Meine Hühner haben jetzt Namen. Nun kann ich sie nicht essen."},
      {"My greenhouse is up! Tomatoes for everybody.", "Mein Gewächshaus steht! Tomaten für alle."}}},
    {"Old Tom",
     {{"In my day, dice had only ones.", "Zu meiner Zeit hatten Würfel nur Einsen."},
      {"My knees say rain. They are always right.", "Meine Knie sagen Regen. Sie haben immer recht."}}},
    {"Pepper",
     {{"Three sixes in a row, and then a zombie. Typical.", "Dreimal die Sechs, und dann ein Zombie. Typisch."},
      {"Whoever built this road hates my boots.", "Wer diese Straße gebaut hat, hasst meine Stiefel."}}},
    {"Bolt",
     {{"Tip: raise your bet when a chest is ahead.", "Tipp: Erhöht den Einsatz, wenn eine Truhe vor euch liegt."},
      {"The generator runs. Only two fires this time.", "Der Generator läuft. Diesmal hat es nur zweimal gebrannt."}}},
    {"Marisol",
     {{"The radio plays one song. I know it by heart now.",
       "Das Radio spielt nur ein Lied. Ich kann es jetzt auswendig."},
      {"I greet every rival I meet. Some even greet back.", "Ich grüße jeden Rivalen. Manche grüßen sogar zurück."}}},
    {"Gus",
     {{"Does anybody else talk to their dice?", "Redet sonst noch jemand mit den Würfeln?"},
      {"Bean soup today, a surprise tomorrow. It's beans.",
       "Heute Bohnensuppe, morgen Überraschung. Es sind Bohnen."}}},
    {"Wren",
     {{"Left or right at the fork? I always go left.", "Links oder rechts an der Gabelung? Ich gehe immer links."},
      {"Found a shortcut. It was not shorter.", "Ich habe eine Abkürzung gefunden. Sie war nicht kürzer."}}},
    {"Kofi",
     {{"I still need one card for my album.", "Mir fehlt noch eine Karte für mein Album."},
      {"The same card four times today. Four times!", "Heute viermal dieselbe Karte. Viermal!"}}},
    {"Dottie",
     {{"A raccoon took my lunch. Well, he looked hungry.", "Ein Waschbär hat mein Essen geklaut. Er sah hungrig aus."},
      {"I'm knitting the boss a scarf. Maybe he is just cold.",
       "Ich stricke dem Boss einen Schal. Vielleicht friert er nur."}}},
    {"Tin Can Dan",
     {{"300 empty cans around my house. Best alarm there is.",
       "300 leere Dosen ums Haus. Die beste Alarmanlage, die es gibt."},
      {"I've got peaches for years, but no can opener.", "Ich habe Pfirsiche für Jahre, aber keinen Dosenöffner."}}},
    {"Yuki",
     {{"So quiet on the road tonight. I don't trust it.", "So still auf der Straße heute. Ich traue dem nicht."},
      {"All daily quests done before breakfast!", "Alle Tagesaufgaben vor dem Frühstück erledigt!"}}},
    {"Moose",
     {{"Good luck on the road, everybody!", "Viel Glück auf dem Weg, ihr alle!"},
      {"I hugged a cactus. Don't ask.", "Ich habe einen Kaktus umarmt. Fragt nicht."}}},
    {"Clementine",
     {{"My tent has a balcony now. It's a hole.", "Mein Zelt hat jetzt einen Balkon. Es ist ein Loch."},
      {"A one. Just what I needed, for once!", "Eine Eins. Ausnahmsweise genau richtig!"}}},
    {"Ravi",
     {{"I did the maths: the dice owe me eleven sixes.",
       "Ich habe nachgerechnet: Die Würfel schulden mir elf Sechsen."},
      {"New boots, new helmet, same old me.", "Neue Stiefel, neuer Helm, immer noch ich."}}},
    {"Sparrow",
     {{"A light on the hill! Somebody else is awake.", "Licht auf dem Hügel! Da ist noch jemand wach."},
      {"Zombies are slow. So am I before my coffee.", "Zombies sind langsam. Ich vor dem Kaffee auch."}}},
    {"Big Lou",
     {{"Dinner at my place! Bring chairs. And dinner.", "Abendessen bei mir! Bringt Stühle mit. Und Essen."},
      {"They took my supplies and left my socks. Rude.", "Vorräte geklaut, Socken dagelassen. Unhöflich."}}},
    {"Imani",
     {{"I taught my neighbour to shoot. He has one window less.",
       "Mein Nachbar lernt schießen. Ihm fehlt jetzt ein Fenster."},
      {"From up here the world looks almost whole again.", "Von hier oben sieht die Welt fast wieder heil aus."}}},
    {"Fennel",
     {{"Mushroom tip: if it glows, don't lick it.", "Pilztipp: Was leuchtet, leckt man nicht ab."},
      {"Somebody raided me and shut the gate behind them. Thanks?",
       "Jemand hat mich überfallen und das Tor wieder zugemacht. Danke?"}}},
    {"Aunt Bea",
     {{"Have you all eaten? You look so thin on the map.",
       "Habt ihr alle gegessen? Ihr seht auf der Karte so dünn aus."},
      {"Wear your helmets, dears. They like to start at the top.",
       "Setzt Helme auf, ihr Lieben. Zombies fangen gern oben an."}}},
    {"Diego",
     {{"Who raided my base? I had just fixed that!", "Wer hat meine Basis überfallen? Die war frisch repariert!"},
      {"Took my revenge. He had my toaster!", "Ich habe mich gerächt. Er hatte meinen Toaster!"}}},
    {"Nettle",
     {{"My trap caught a raider today. And my foot.", "Meine Falle hat heute einen Räuber erwischt. Und meinen Fuß."},
      {"Never trust a tidy backpack.", "Traut nie einem ordentlichen Rucksack."}}},
    {"Two Boots",
     {{"I found a third boot. Now I need a new name.",
       "Ich habe einen dritten Stiefel gefunden. Jetzt brauche ich einen neuen Namen."},
      {"Walked all day, and here's the same gas station.",
       "Den ganzen Tag gelaufen, und wieder dieselbe Tankstelle."}}},
    {"Freya",
     {{"The boss fell to my last shot. I'm still shaking!",
       "Der Boss fiel beim letzten Schuss. Ich zittere immer noch!"},
      {"Cold night, good fire, bad singing.", "Kalte Nacht, gutes Feuer, schlechter Gesang."}}},
    {"Hank",
     {{"Rolled a six and stopped one step past the chest.",
       "Eine Sechs, und ich stehe genau einen Schritt hinter der Truhe."},
      {"My truck starts again! It stops again, too.", "Mein Laster fährt wieder! Er bleibt auch wieder stehen."}}},
    {"Mei",
     {{"Page full! Energy for everybody. I mean, for me.", "Albumseite voll! Energie für alle. Also, für mich."},
      {"Paint your base yellow. Zombies hate yellow. I think.",
       "Streicht eure Basis gelb. Zombies hassen Gelb. Glaube ich."}}},
    {"Crowbar",
     {{"No door is locked. Some people just don't have me.",
       "Keine Tür ist verschlossen. Manche haben nur mich nicht dabei."},
      {"Three of a kind in the vault. What a heist!", "Drei Gleiche im Tresor. Was für ein Raubzug!"}}},
    {"Olive",
     {{"Finally finished my garden. Worth every crate.", "Endlich ist mein Garten fertig. Er war jede Kiste wert."},
      {"The bees are back! They don't mind zombies.", "Die Bienen sind zurück! Zombies stören sie nicht."}}},
    {"Sergei",
     {{"That last boss hits hard. Upgrade your weapon first.",
       "Der letzte Boss schlägt hart zu. Erst die Waffe verbessern!"},
      {"Tea is ready. Bring cups, mine has a bullet hole.",
       "Der Tee ist fertig. Bringt Tassen mit, meine hat ein Loch."}}},
    {"Foxglove",
     {{"Zombies don't like my perfume. Nobody does.", "Zombies mögen mein Parfüm nicht. Das mag keiner."},
      {"We shared the crate today. My rival even waved.",
       "Heute haben wir die Kiste geteilt. Mein Rivale hat sogar gewinkt."}}},
    {"Doc Pickle",
     {{"Doctor's orders: one boss a day, after meals.", "Ärztlicher Rat: ein Boss am Tag, nach dem Essen."},
      {"Still looking for the cure. So far I've found a pickle.",
       "Ich suche noch das Heilmittel. Bisher fand ich eine Gurke."}}},
    {"Zara",
     {{"Second in the tournament. By one point!", "Zweite im Turnier. Um einen Punkt!"},
      {"I counted my crates twice. One more than yesterday!",
       "Ich habe meine Kisten zweimal gezählt. Eine mehr als gestern!"}}},
    {"Flint",
     {{"Smoke on the horizon? Don't worry, I'm cooking.", "Rauch am Horizont? Keine Sorge, ich koche nur."},
      {"Saved energy all night, rolled it away in five minutes.",
       "Die ganze Nacht Energie gespart, in fünf Minuten verwürfelt."}}},
    {"Ingrid",
     {{"My harbour is finished. Now for a boat that floats.",
       "Mein Hafen ist fertig. Jetzt fehlt ein Boot, das schwimmt."},
      {"Fish soup. Day nine.", "Fischsuppe. Tag neun."}}},
    {"Tariq",
     {{"My people are back, with more supplies than hands.", "Meine Leute sind zurück, mit mehr Vorräten als Händen."},
      {"A rival stopped me today. To ask for directions.", "Ein Rivale hielt mich heute an. Er fragte nach dem Weg."}}},
    {"Bramble",
     {{"Fence up, gate shut, key inside. Oh.", "Zaun steht, Tor ist zu, Schlüssel liegt drinnen. Oh."},
      {"Don't fight angry. Fight with a bigger weapon.", "Kämpft nicht wütend. Kämpft mit der größeren Waffe."}}},
    {"Captain Ed",
     {{"Wind from the north-west, zombies from everywhere.", "Wind aus Nordwest, Zombies von überall."},
      {"A captain never leaves his ship. Mine left me.", "Ein Kapitän verlässt nie sein Schiff. Meins verließ mich."}}},
    {"Noor",
     {{"Slept in a real bed again. Heavenly.", "Endlich wieder in einem richtigen Bett geschlafen. Herrlich!"},
      {"I've read every book in town. Now I'm writing one.",
       "Ich habe alle Bücher der Stadt gelesen. Jetzt schreibe ich eins."}}},
    {"Grizzly",
     {{"Arm-wrestled a zombie. I kept the arm.", "Armdrücken gegen einen Zombie. Den Arm habe ich behalten."},
      {"Who ate my honey?", "Wer hat meinen Honig gegessen?"}}},
    {"Rosalind",
     {{"Dressed for the end of the world, and still overdressed.",
       "Für den Weltuntergang angezogen, und doch zu schick."},
      {"My rival shot first. I shot last.", "Meine Rivalin schoss zuerst. Ich schoss zuletzt."}}},
    {"Anders",
     {{"Sawed, hammered, painted. Then came the raid.", "Gesägt, gehämmert, gestrichen. Dann kam der Überfall."},
      {"Three screws left over. The tower stands anyway.", "Drei Schrauben sind übrig. Der Turm steht trotzdem."}}},
    {"Vesper",
     {{"No street lamps any more, but so many stars.", "Keine Laternen mehr, aber so viele Sterne."},
      {"Never roll dice with a thin man who carries a scythe.",
       "Würfelt nie mit einem dürren Mann, der eine Sense trägt."}}},
    {"Iron Joe",
     {{"Worked out all morning. The dumbbell won.", "Den ganzen Morgen trainiert. Die Hantel hat gewonnen."},
      {"One more boss, then I'll rest. I said that four bosses ago.",
       "Noch ein Boss, dann mache ich Pause. Das sage ich seit vier Bossen."}}},
    {"Calamity",
     {{"If you hear a bang in a minute: I planned that.", "Wenn es gleich kracht: Das ist so geplant."},
      {"My traps are too good. I can't get into my own base.",
       "Meine Fallen sind zu gut. Ich komme nicht mehr in meine Basis."}}},
    {"Mateo",
     {{"The grill is hot! Guests welcome, zombies not.", "Der Grill ist heiß! Gäste ja, Zombies nein."},
      {"Highest bet, lowest roll. Don't ask.", "Höchster Einsatz, kleinster Wurf. Fragt nicht."}}},
    {"Storm",
     {{"Lightning hit my fence. It's an electric fence now.",
       "Der Blitz traf meinen Zaun. Jetzt ist es ein Elektrozaun."},
      {"Nothing stops me. But red lights. Old habit.", "Mich hält nichts auf. Nur rote Ampeln. Alte Gewohnheit."}}},
    {"The Mayor",
     {{"As your mayor I promise: fewer zombies by spring!",
       "Als euer Bürgermeister verspreche ich: weniger Zombies bis zum Frühling!"},
      {"Town meeting tonight. Present: me.", "Heute war Bürgerversammlung. Anwesend: ich."}}},
    {"Queenie",
     {{"My crown is a hubcap, and it suits me.", "Meine Krone ist eine Radkappe, und sie steht mir."},
      {"It's lonely at the top of the ranking. Come up!", "An der Spitze der Rangliste ist es einsam. Kommt rauf!"}}},
};

std::vector<Rival> MakeCast() {
  std::vector<Rival> cast;
  double power = 70;
  for (const auto& [name, lines] : People) {
    const int i = static_cast<int>(cast.size());
    const bool isMan = i % 2 == 0;
    const auto look = [](int number) { return static_cast<std::uint8_t>(number); };
    cast.push_back({FirstRivalId + i, name, fmt::format("bot_avatar_{}", i), static_cast<std::int64_t>(power),
                    isMan ? GenderType::Male : GenderType::Female, look(i % 3), look((i * 5 + i / 6 + 1) % 6),
                    look(isMan ? i / 2 % 5 : i / 2 % 7), look(isMan ? i / 2 * 3 % 8 : 0), lines});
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
