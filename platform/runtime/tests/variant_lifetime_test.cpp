/*
 * Follows shared arrays and texts through copies, moves and release, using the array's use count
 * to show who still holds it.
 */
#include "platform/runtime/variant.h"

#include <gtest/gtest.h>

#include "platform/runtime/automation.h"

TEST(VariantLifetime, HeldValuesAreCopiedMovedAndReleased) {
    const auto items = std::make_shared<VariantArray>();
    Variant a = items;
    Variant b = u"Ayşe"_s;
    Variant c = a;
    // The holders are items, a and c.
    EXPECT_EQ(items.use_count(), 3);

    c = b;
    b = 5;
    EXPECT_EQ(c.ToText(), u"Ayşe"_s);
    EXPECT_EQ(items.use_count(), 2);

    b = std::move(a);
    // A moved-from variant is left empty, and the use count doesn't grow.
    EXPECT_TRUE(a.IsEmpty());
    EXPECT_EQ(b.ToArray(), items);

    b = std::move(c);
    EXPECT_EQ(b, Variant(u"Ayşe"_s));
    EXPECT_EQ(items.use_count(), 1);
}

TEST(VariantLifetime, AssigningAPartOfItselfIsSafe) {
    const auto items = std::make_shared<VariantArray>();
    items->items = {Variant(u"part"_s)};
    Variant whole = items;
    // The assigned value is an element of the very array that the target holds.
    whole = std::weak_ptr(items).lock()->items[0];
    EXPECT_EQ(whole.ToText(), u"part"_s);
}

TEST(VariantLifetime, ALongChainOfArraysIsReleasedWithoutRecursion) {
    Variant chain;
    for (int i = 0; i < 200'000; ++i) {
        const auto link = std::make_shared<VariantArray>();
        link->items.push_back(std::move(chain));
        chain = link;
    }
    // Releasing each inner array by a nested call would need 200,000 levels of stack.
    chain = Variant();
    EXPECT_TRUE(chain.IsEmpty());
}
