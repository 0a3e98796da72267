/*
 * Runs tables of texts through TagsFromMarkdown and WithoutFileLink and compares the whole
 * results, so a changed space or line end in the output fails a case, too.
 */
#include "accounts/assistant/chat_markup.h"

#include <gtest/gtest.h>

TEST(ChatMarkup, BecomesTags) {
    // Beside the plain forms, these hold the edges: signs without a partner, marks within marks,
    // line ends with '\r', an open fence, and a link that isn't to the web.
    const struct { const char *markdown, *tags; } cases[] = {
        {"**a** and *b* and ~~c~~", "<b>a</b> and <i>b</i> and <s>c</s>"},
        {"**a *b* c**", "<b>a <i>b</i> c</b>"},
        {"***a*** ***b** c*", "<b><i>a</i></b> *<b>b</b> c*"},
        {"2 * 3 * 4 = 24, snake_case_name, **open", "2 * 3 * 4 = 24, snake_case_name, **open"},
        {"# Title\r\n\r\n- one\n  - two", "<size=115%><b>Title</b></size>\n\n •  one\n   •  two"},
        {"#hash and 1. point", "#hash and 1. point"},
        {"a < b, <b>c</b> \\*d\\*", "a <noparse><</noparse> b, <noparse><</noparse>b>c<noparse><</noparse>/b> *d*"},
        {"```\nif (a * b * c)\n```", "<color=@onTint>if (a * b * c)</color>"},
        {"```\nopen *fence*", "```\nopen <i>fence</i>"},
        {"[x](https://a.example/?q=1)", "<link=https://a.example/?q=1><color=@primary><u>x</u></color></link>"},
        {"(https://a.example).", "(<link=https://a.example><color=@primary><u>https://a.example</u></color></link>)."},
        {"[x](javascript:alert) [y](", "x [y]("},
        {"| a | b |\n|---|---|\n| 1 | 2 |", "a   <color=@outline>|</color>   b\n1   <color=@outline>|</color>   2"},
    };
    // The input is printed on failure, since all cases share this line.
    for (const auto& c : cases) EXPECT_EQ(TagsFromMarkdown(c.markdown), c.tags) << c.markdown;
}

TEST(ChatMarkup, LosesOnlyTheLinkToTheFile) {
    // The last two cases have the path without a whole link around it and must come back unchanged
    // but for the line end that is added.
    const struct { const char *text, *rest; } cases[] = {
        {"word [File]( /f/a.txt )\n\n \n\nother", "word \n\nother\n"},
        {"[one](b) and [two](/f/a.txt)", "[one](b) and \n"},
        {"[one](/f/a.txt.old) /f/a.txt", "[one](/f/a.txt.old) /f/a.txt\n"},
        {"/f/a.txt) ](/f/a.txt) (/f/a.txt)", "/f/a.txt) ](/f/a.txt) (/f/a.txt)\n"},
    };
    for (const auto& c : cases) EXPECT_EQ(WithoutFileLink(c.text, "/f/a.txt"), c.rest) << c.text;
}
