#pragma once

#include <string>
#include <vector>

// A configuration that is written in several files, one for each feature. Each adds entries to any collections, and
// may name pieces of JSON, which all files can use:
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
// "<name>" alone is the argument, whatever JSON that is; inside a longer text or a key it is the argument's text. What
// "include" lists counts as further files. An entry "id+" adds to the entry "id": objects are merged, lists grow.
namespace Zendrik::Shared::Serialization {

struct ConfigurationSource {
  std::string Name;  // for errors
  std::string Json;
};

// The JSON of the whole, for CompileJson, with the entries in the order of the sources. An id or a piece that stands
// twice, an unknown piece and a piece that uses itself throw a FormatError that names it and its source.
std::string JoinSources(const std::vector<ConfigurationSource>& sources);

}  // namespace Zendrik::Shared::Serialization
