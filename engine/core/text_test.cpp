/*
 * Pins down which spellings the text parsers take and refuse, and that a formatted float parses
 * back to the same value.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/core/text.h"

TEST(Text, NumbersAreReadAsAuthorsWriteThem) {
    const struct { const char* text; std::optional<float> number; } cases[] = {
        {"1.5", 1.5f}, {" -2,25 ", -2.25f}, {"+3", 3.f}, {"1e3", 1000.f}, {"1,000.5", {}},
        {"1,2,3", {}}, {"", {}},            {"5 m", {}}, {"+-1", {}},
    };
    for (const auto& c : cases) EXPECT_EQ(ParseNumber(c.text), c.number) << c.text;
    EXPECT_EQ(ParseInt("12.0"), std::nullopt);
    EXPECT_EQ(ParseTruth(" TRUE\n"), true);
    EXPECT_EQ(ParseTruth("yes"), std::nullopt);
}

TEST(Text, NumbersReadBackExactly) {
    // The literal 16777217 needs 25 bits and is stored as 16777216, so this compares with the
    // stored float.
    for (float value : {0.1f, 1e-20f, 16777217.f, -0.3333333f}) EXPECT_EQ(ParseNumber(FormatNumber(value)), value);
    EXPECT_EQ(FormatNumber(-0.001f, 2), "0.00");
    EXPECT_EQ(FormatNumber(2.5f, 0), "2");
}
