#include "base/money.hpp"

#include <gtest/gtest.h>

namespace base {
TEST(Money, StaysExact) {
  const Money price = Money::Parse("4.99");
  EXPECT_EQ((price * Money(.85)).Text(), "4.2415");
  EXPECT_EQ((price * Money(.85f)).Text(), "4.2415");  // a remote variable is a float
  Money sum;
  for (int i = 0; i < 1000; ++i) sum += Money(.001);
  EXPECT_EQ(sum, Money(1));
  EXPECT_EQ((Money(.2) / 5 * Money(1000)).Text(), "40");
  EXPECT_EQ((Money(.5) - Money(2)).Text(), "-1.5");
  EXPECT_EQ(Money::Parse("123456789012.25").Text(), "123456789012.25");
}

TEST(Money, IsReadFromWholeTextsOnly) {
  for (auto* text : {"", "4,99", "4.99 USD", "1e3", "nan", "1e30"}) EXPECT_ANY_THROW(Money::Parse(text)) << text;
  EXPECT_ANY_THROW(Money{std::numeric_limits<double>::infinity()});
  Money kept;
  EXPECT_EQ(FromText(ToText(Money(4.99)), kept), std::vector<std::string>{});
  EXPECT_EQ(kept, Money(4.99));
}
}
