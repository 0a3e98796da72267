/*
 * Checks the week numbering, the feed readers and the lists that ship with the app. The first two
 * tests work on fixed dates and texts. The last one needs a Stage to find assets, and follows the
 * shipped ids and tags to the package folders and translated terms that the home relies on.
 */
#include <gtest/gtest.h>

#include "editions/home/edition_manager.h"
#include "editions/home/feeds.h"
#include "editions/home/weeks.h"
#include "engine/data/resources.h"
#include "engine/platform/files.h"
#include "engine/testing/stage.h"
#include "foundation/text/translator.h"

using namespace std::chrono;
using Ids = std::vector<std::string>;

TEST(Weeks, BeginOnTheFirstMonday) {
    const struct {
        sys_seconds now;
        // Counts from the year's first Monday, which begins week 1. 31 December 2024 is 365 days
        // after 1 January, so 365 / 7 + 1 gives 53. Days before the first Monday get 0, and their
        // Monday lies in the year before.
        int week;
        const char *monday, *sunday;
    } days[] = {
        {sys_days(2024y / 1 / 1), 1, "01/01/2024", "07/01/2024"},                // a Monday
        {sys_days(2024y / 1 / 7) + 23h + 59min, 1, "01/01/2024", "07/01/2024"},
        {sys_days(2024y / 1 / 8), 2, "08/01/2024", "14/01/2024"},
        {sys_days(2023y / 1 / 1) + 12h, 0, "26/12/2022", "01/01/2023"},          // a Sunday
        {sys_days(2025y / 1 / 5) + 23h, 0, "30/12/2024", "05/01/2025"},
        {sys_days(2025y / 1 / 6), 1, "06/01/2025", "12/01/2025"},
        {sys_days(2024y / 12 / 31), 53, "30/12/2024", "05/01/2025"},
    };
    for (const auto& day : days) {
        const WeekOfYear week = WeekOfYear::At(day.now);
        EXPECT_EQ(week.index, day.week) << day.monday;
        EXPECT_EQ(DayMonthAndYear(week.Monday()), day.monday);
        EXPECT_EQ(DayMonthAndYear(week.Sunday()), day.sunday);
    }
}

TEST(Feeds, ReadTheirLines) {
    // Too few fields, too many, and a word for the number come before the line that fits. Its
    // trailing comma yields an empty id, its spaces stay, and the later line for week 5 is
    // ignored.
    const std::string weeks = "5:x\n5:a:b,c:d\r\nfive:x:no\n5:29/01-04/02:a, b,\r\n5:again:z\n6:y:c";
    EXPECT_EQ(ReadWeeklyFeatures(weeks, 5), (Ids{"a", " b", ""}));
    EXPECT_EQ(ReadWeeklyFeatures(weeks, 6), (Ids{"c"}));
    EXPECT_EQ(ReadWeeklyFeatures(weeks, 7), Ids());
    // The space before the second entry keeps it from matching, while an empty id and a repeated
    // one are kept.
    const std::string articles = "blogArticle:a\r\n blogArticle:b\nnewsArticle:n\nblogArticle:\nblogArticle:a";
    EXPECT_EQ(ReadArticles(articles, "blogArticle:"), (Ids{"a", "", "a"}));
    EXPECT_EQ(ReadArticles(articles, "newsArticle:"), (Ids{"n"}));
    EXPECT_EQ(ReadTags(" All \r\n\n \t\nspace"), (Ids{"All", "space"}));

    EXPECT_FALSE(HasListChanged({"a", "b"}, {"b", "a"}));
    EXPECT_FALSE(HasListChanged({"a", "b"}, {"a", "a"})) << "all of it was there";
    EXPECT_TRUE(HasListChanged({"a", "b"}, {"a", "c"}));
    EXPECT_TRUE(HasListChanged({"a"}, {"a", "b"}));
}

// The lists that ship with the app hold something for every week, and texts for all they name.
TEST(Feeds, ShipWhole) {
    const Stage stage;
    const auto text = [](const char* name) { return FindAsset<TextAsset>(name)->text; };
    const std::string weeks = text("feeds/weekly"), articles = text("feeds/articles");
    // Week 0 is needed for days before the first Monday, and 53 for the end of years such as 2024.
    for (int week = 0; week <= 53; ++week) {
        const Ids ids = ReadWeeklyFeatures(weeks, week);
        EXPECT_GE(ids.size(), 1u) << week;
        for (const std::string& id : ids) EXPECT_TRUE(FolderExists(DataFolder() + "/../data_server/packages/" + id)) << id;
    }
    const auto expectTerms = [&](const char* file, const Ids& terms) {
        for (const std::string& term : terms) {
            for (const char* language : {"en", "pt-BR", "es"}) {
                EXPECT_NE(QelTranslator::GetTermOnSpecificLanguage(file, term, language), "") << term << " " << language;
            }
        }
    };
    for (const char* file : {"QuenarimTerms", "QuenarimTagTerms", "QuenarimArticlesTerms"}) {
        // The files must be added before the checks below can find terms in them.
        QelTranslator::AddTranslationFile(file, text(Concat("feeds/", file).c_str()));
    }
    for (const std::string& tag : ReadTags(text("feeds/tags"))) expectTerms("QuenarimTagTerms", {"tagName" + tag, "tagDescription" + tag});
    for (const char* kind : {"blogArticle:", "newsArticle:"}) {
        for (const std::string& id : ReadArticles(articles, kind)) {
            expectTerms("QuenarimArticlesTerms", {"title" + id, "subtitle" + id});
            // Unlike titles and subtitles, a link is looked up without naming a language.
            EXPECT_NE(QelTranslator::GetTerm("QuenarimArticlesTerms", "link" + id), "") << id;
        }
    }
    // The translator's files are shared by the whole process, so later tests would still see them.
    // Failed EXPECT checks don't end a test, so this runs after them too.
    QelTranslator::ForgetForTests();
}
