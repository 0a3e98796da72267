#include "engine/text/text_layout.h"

#include <gtest/gtest.h>

TEST(TextLayout, Smoke) {
    TextLayout text;
    text.SetText("Hello <b>world</b>");
    EXPECT_GT(text.PreferredSize().x, 50);
}
