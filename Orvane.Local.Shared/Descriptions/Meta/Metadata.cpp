#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"

#include "Orvane.Local.Shared/Descriptions/Randoms/RandomDescription.h"

namespace Zendrik::Shared::Descriptions {

// In the order of the file.
void Metadata::DeclareFields(Fields<Metadata> fields) {
  fields("randoms", &Metadata::Randoms);
}

}  // namespace Zendrik::Shared::Descriptions
