#include <gmock/gmock.h>

#include "Orvane.Framework/Fields/FieldType.h"

namespace Framework {
namespace {

struct Shape {
  virtual ~Shape() = default;
  int Color = 0;
  static void DeclareFields(Fields<Shape> fields) { fields("color", &Shape::Color, 7); }
  static void DeclareVariants(Variants<std::unique_ptr<Shape>> variants);
};
struct Named {
  virtual ~Named() = default;
  std::string Name;
  static void DeclareFields(Fields<Named> fields) { fields("name", &Named::Name); }
};
struct Group : Shape, Named {
  std::vector<std::unique_ptr<Shape>> Parts;
  std::unordered_map<int, std::string> Notes;
  static void DeclareFields(Fields<Group> fields) {
    Shape::DeclareFields(fields);
    Named::DeclareFields(fields);
    fields("parts", &Group::Parts);
    fields("notes", &Group::Notes);
  }
};
void Shape::DeclareVariants(Variants<std::unique_ptr<Shape>> variants) {
  variants.Add<Group>("group");
  variants.Add<Shape>("shape");
}

TEST(Fields, ReachesMembersOfEveryBase) {
  Group group;
  group.Color = 3;
  group.Name = "roof";
  const FieldList& fields = FieldsOf<Group>();
  ASSERT_EQ(fields.size(), 4u);
  EXPECT_EQ(*static_cast<int*>(fields[0].In(&group)), 3);
  EXPECT_EQ(*static_cast<std::string*>(fields[1].In(&group)), "roof");
  EXPECT_EQ(fields[2].In(&group), &group.Parts);
  EXPECT_EQ(*static_cast<const int*>(fields[0].Default.get()), 7);
}

}  // namespace
}  // namespace Framework
