#pragma once

#include <string>
#include <vector>

// The configuration is written in several files, one for each feature of the game. Each file adds entries to the
// collections, such as actions and counters. JSON that is needed several times gets a name under "define", and can then
// be used in all files:
//
//   {
//     "define": {
//       "is_rich": {"amount": ["greater", "supply", 1000]},
//       "gift(counter, amount)": {"actions": {"give_<counter>": {"reward": {"counter": ["<counter>", "<amount>"]}}}}
//     },
//     "actions": {"boast": {"requirement": "$is_rich"}},
//     "include": [{"$gift": ["supply", 5]}, {"$gift": ["energy", 1]}]
//   }
//
// Here, "include" adds two actions: "give_supply", which gives the player 5 supply, and "give_energy". Its elements are
// treated like further files.
//
// An argument can be any JSON: "<amount>" above becomes the number 5. Within a longer text, such as "give_<counter>",
// its text is inserted.
//
// An entry "id+" adds something to the entry "id" of another file: further keys to an object, and further elements to a
// list.
namespace Zendrik::Shared::Serialization {

// One of the files.
struct ConfigurationSource {
  std::string Name;  // for error messages
  std::string Json;
};

// Throws a FormatError that names the file if something is defined twice, isn't defined, or uses itself.
std::string JoinSources(const std::vector<ConfigurationSource>& sources);

// A mistake in the joined configuration.
struct ConfigurationProblem {
  std::string Entry;  // the entry that has it, such as "actions/buy_gems"
  std::string Text;
};

// Throws a FormatError if there are any problems. It has a line for each, which begins with the file that adds the
// entry: "Store.json: actions/buy_gems: TEXT".
void ReportProblems(const std::vector<ConfigurationProblem>& problems, const std::vector<ConfigurationSource>& sources);

}  // namespace Zendrik::Shared::Serialization
