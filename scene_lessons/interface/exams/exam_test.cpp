/*
 * Tests the path of an exam from XML to marked answers, and the aids that write such XML. Small
 * banks are read from text or built in memory, so that expected orders and counts can be written
 * out as short strings. The shipped bank is then checked against its track and its messages in
 * three languages. Tests of random drawing set the seed first, which makes their results
 * repeatable.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/math/random.h"
#include "engine/testing/stage.h"
#include "foundation/text/translator.h"
#include "scene_lessons/framework/track.h"
#include "scene_lessons/interface/exams/exam.h"
#include "scene_lessons/interface/exams/exam_tools.h"

// ---- reading ----

static std::shared_ptr<ExamBank> Read(Stage& stage, const std::string& xml) {
    stage.AddResource("Exams/Trial.xml", xml);
    auto bank = std::make_shared<ExamBank>();
    bank->Load("Exams/Trial");
    return bank;
}

// One full question, one without alternatives and one with nothing but an alternative show what is
// kept, left out and filled in.
TEST(ExamBank, KeepsWhatAuthorsWroteAndDefaultsForTheRest) {
    Stage stage;
    const auto bank = Read(stage, R"(<Exam><Title>T</Title><Author>Ada</Author><Questions>
        <Question><IdQuestion></IdQuestion><Style></Style><Reference>r</Reference><Tags><Tag> a</Tag><Tag>b</Tag></Tags>
          <Alternatives minNRep="2" maxNRep="many"><Alternative/><Alternative right="">1</Alternative><Alternative right="false">2</Alternative>
            <Alternative right=" 0 ">3</Alternative><Alternative right="True" weightRight="0.5" weightWrong="x">4</Alternative>
            <Alternative right="1">5</Alternative><Alternative right="yes">6</Alternative><Alternative right="no">7</Alternative></Alternatives>
          <Answers><Answer tipo="t">x</Answer></Answers><Recap><StepId>One</StepId></Recap><Hints><Hint>no</Hint><StepId>Two</StepId></Hints></Question>
        <Question><IdQuestion>bad</IdQuestion></Question>
        <Question><Alternatives><Alternative>a</Alternative></Alternatives></Question></Questions></Exam>)");
    EXPECT_TRUE(stage.Logged("line 7: a question without alternatives is left out"));
    EXPECT_EQ(bank->id + *bank->author, "TAda");
    ASSERT_EQ(bank->questions.size(), 2u);
    const Question &full = *bank->questions[0], &bare = *bank->questions[1];
    // The id and the style are both empty in the XML, yet only the style goes back to its default.
    EXPECT_EQ(full.id + "|" + full.style + "|" + full.reference, "|default|r");
    // Blanks in a tag are kept, so " a" is not the tag "a".
    EXPECT_EQ(full.tags, (std::vector<std::string>{" a", "b"}));
    // Only StepId elements are read from the list; the Hint beside it is passed over.
    EXPECT_EQ(full.hints, std::vector<std::string>{"Two"});
    EXPECT_EQ(full.recap, std::vector<std::string>{"One"});
    // Both limits in one number: 2 was read, and "many" left the default 1, hence 2 * 10 + 1.
    EXPECT_EQ(full.minNResp * 10 + full.maxNResp, 21);
    EXPECT_EQ(*full.answers[0].tipo, "t");
    EXPECT_FALSE(full.answers[0].correta);
    std::string right;
    for (const auto& alternative : full.alternatives) right += alternative.correct ? '1' : '0';
    // In order: no attribute, empty, "false" and " 0 " are wrong, "True", "1" and "yes" are right,
    // "no" is wrong.
    EXPECT_EQ(right, "00001110");
    EXPECT_EQ(full.alternatives[4].pesoCorreto, 0.5f);
    EXPECT_EQ(full.alternatives[4].pesoErrado, 0);
    // This question has no IdQuestion at all, unlike the first, whose element is empty.
    EXPECT_EQ(bare.id, "0");
}

TEST(ExamBank, TellsWhatIsWrongWithItsFile) {
    Stage stage;
    // The elements are never closed, so parsing fails and Load returns before it reads a question.
    EXPECT_TRUE(Read(stage, "<Exam><Title>").get()->questions.empty());
    EXPECT_TRUE(stage.Logged("Exams/Trial, line"));
    // Well-formed XML, but with another root, takes the second way out of Load.
    EXPECT_TRUE(Read(stage, "<messages/>")->questions.empty());
    EXPECT_TRUE(stage.Logged("holds <messages>"));
    ExamBank none;
    none.Load("Exams/None");
    // A missing file leaves two messages: this one from the loading of resources, the next from
    // ExamBank::Load.
    EXPECT_TRUE(stage.Logged("Path None is returning null"));
    EXPECT_TRUE(stage.Logged("File not found"));
}

// ---- drawing ----

static std::shared_ptr<ExamBank> BankOf(int count) {
    // Questions are named "a", "b", "c" and so on, which lets a whole draw be compared as one
    // string. The first three carry the tag "early", and each has five alternatives that differ
    // only in their ids.
    auto bank = std::make_shared<ExamBank>();
    bank->fileName = "Exams/InsideTheEarth";
    for (int i = 0; i < count; ++i) {
        auto question = std::make_shared<Question>();
        question->id = std::string(1, char('a' + i));
        if (i < 3) question->tags = {"early"};
        for (const char* id : {"1", "2", "3", "4", "5"}) question->alternatives.push_back({.id = id});
        bank->questions.push_back(question);
    }
    return bank;
}

static std::string Order(const Exam& exam) {
    std::string order;
    for (const auto& question : exam.questions) order += question->id;
    return order;
}
static std::string Order(const Question& question) {
    std::string order;
    for (const auto& alternative : question.alternatives) order += alternative.id;
    return order;
}

TEST(Exam, HasAsManyQuestionsAsAskedForAndThereAre) {
    SeedRandom(1);
    // Asking for 50 gives the 10 there are, and -1 counts as 0. The tag is applied before the
    // number, so 5 "early" questions come down to 3. "Early" finds none, as case matters.
    const struct { int count; const char* tag; size_t drawn; } cases[] = {
        {4, "", 4}, {-1, "", 0}, {0, "", 0}, {50, "", 10}, {5, "early", 3}, {2, "early", 2}, {5, "Early", 0}};
    for (const auto& c : cases) {
        // Each case has its own bank, because an exam shares its questions with the bank. Shuffled
        // alternatives are asked for without shuffled questions, which must leave them as they
        // are.
        const Exam exam(BankOf(10), c.count, false, true, c.tag);
        const std::string order = Order(exam);
        EXPECT_EQ(order.size(), c.drawn) << c.count << c.tag;
        // Surplus questions are taken out at random places, but the rest stay in the bank's order.
        EXPECT_TRUE(std::ranges::is_sorted(order));
        EXPECT_EQ(exam.responses.size(), c.drawn);
        for (const auto& question : exam.questions) EXPECT_EQ(Order(*question), "12345") << "shuffled with the questions or not at all";
    }
}

TEST(Exam, ShufflesAndTheBankKeepsTheOrderOfAlternatives) {
    SeedRandom(2);
    const auto bank = BankOf(10);
    const Exam first(bank, 10, true, true, "");
    // The alternatives are read from the bank, not from the exam: shuffling in the exam reaches
    // them through the shared question.
    std::string sorted = Order(first), alternatives = Order(*bank->questions[0]);
    EXPECT_NE(sorted, "abcdefghij");
    // A later exam copies the bank's list afresh, and that list was not shuffled.
    EXPECT_EQ(Order(Exam(bank, 10, false, false, "")), "abcdefghij");
    EXPECT_NE(alternatives, "12345");
    // The alternatives, by contrast, are still in the order the first exam gave them.
    EXPECT_EQ(Order(*Exam(bank, 10, false, false, "").questions[0]), alternatives);
    std::ranges::sort(sorted);
    std::ranges::sort(alternatives);
    // Sorted again, both strings are complete, so shuffling lost and doubled nothing.
    EXPECT_EQ(sorted + alternatives, "abcdefghij12345");
}

TEST(Exam, RemembersMarks) {
    Stage stage;
    Exam exam(BankOf(1), 1, false, false, "");
    const auto question = exam.questions[0];
    // Returns how many alternatives are marked after the change.
    const auto mark = [&](int alternative, bool value, bool only) {
        exam.MarkAlternative(question, question->alternatives[alternative], value, only);
        return exam.responses[question].markedTrue.size();
    };
    // The marks grow from "1" to "1" and "2", and marking "2" again adds nothing. Taking "1" away
    // leaves one, and "4" as the only true one replaces that.
    EXPECT_EQ(mark(0, true, false), 1u);
    EXPECT_EQ(mark(1, true, false), 2u);
    EXPECT_EQ(mark(1, true, false), 2u);
    EXPECT_EQ(mark(0, false, false), 1u);
    EXPECT_EQ(mark(3, true, true), 1u);
    exam.PrintExam();
    // Printed numbers begin at 1, so the alternative at index 3 is the fourth.
    EXPECT_NE(stage.Log().find("4) (x)"), std::string::npos);
}

// ---- what ships ----

TEST(Exam, OfTheShippedLessonCanBeSolvedInEachLanguage) {
    Stage stage;
    const auto bank = std::make_shared<ExamBank>();
    bank->Load("Exams/InsideTheEarth");
    EXPECT_EQ(bank->questions.size(), 21u);
    const auto tracks = ReadTracksFile(FindAsset<TextAsset>("Tracks/DefaultSDs")->text);
    Track* track = tracks.Find("default_InsideTheEarth");
    ASSERT_TRUE(track);
    // Asks for as many questions as the bank has, unshuffled, so that each of them is checked.
    const Exam exam(bank, 21, false, false, "");
    for (const char* language : {"en", "pt-BR", "es"}) {
        QelTranslator::language = language;
        std::set<std::string> questions;
        for (const auto& question : exam.questions) {
            // Counts the alternatives whose correct is true; there must be exactly one.
            EXPECT_EQ(std::ranges::count(question->alternatives, true, &Question::Alternative::correct), 1) << question->id;
            ASSERT_FALSE(question->recap.empty());
            // The first recap step must exist in the lesson's track, or the learner could not be
            // led back to it.
            EXPECT_TRUE(track->SelectStep(question->recap[0], false)) << question->recap[0];
            questions.insert(exam.GetText(question->id));
            // The empty text is in the set from the start. Five alternatives make six entries only
            // if their texts differ and none is empty.
            std::set<std::string> texts{""};
            for (const auto& alternative : question->alternatives) texts.insert(exam.GetText(alternative.id));
            EXPECT_EQ(texts.size(), 6u) << question->id << " in " << language;
        }
        // Two questions with the same text would leave fewer than 21.
        EXPECT_EQ(questions.size(), 21u) << language;
    }
    // The language is shared by the whole program, so it is set back for the tests that follow.
    QelTranslator::language = "en";
}

// ---- aids for authors ----

TEST(ExamTools, MakeAReadableBankOfAnOlderQuiz) {
    Stage stage;
    // The right answer is an index from 0: 1 means the second string, "Yes", and so alternative B.
    stage.AddResource("old.xml", "<quiz><Question><questionText> Is 1 &lt; 2? </questionText><rightAnswer> 1 </rightAnswer>"
                                 "<answers><string>No</string><string>Yes</string></answers></Question></quiz>");
    stage.AddResource("new.xml", "<Question><IdQuestion>QX</IdQuestion><Tags><Tag></Tag></Tags><Alternatives><Alternative right=\"\">QXA</Alternative>"
                                 "<Alternative right=\"\">QXB</Alternative></Alternatives></Question>");
    // The numbering starts at 7. The prefix is escaped here because it stands in an attribute, and
    // it arrives as a plain tag with QX inside.
    stage.Load<ConvertQuizToExam>(R"(<object><ConvertQuizToExam xmlText="old" questionSkel="new" skip="7" messagePrefix="&lt;m id='QX'&gt;"
        messageSulfix="&lt;/m&gt;"/></object>)")->DoIt();
    // QX has become Q7 throughout, the empty tag has the default "part1", and the texts are
    // trimmed but still escaped.
    EXPECT_NE(stage.Log().find("<Question><IdQuestion>Q7</IdQuestion><Tags><Tag>part1</Tag></Tags><Alternatives><Alternative right=\"\">Q7A</Alternative>"
                               "<Alternative right=\"true\">Q7B</Alternative></Alternatives></Question>\n"
                               "<m id='Q7'>Is 1 &lt; 2?</m><m id='Q7A'>No</m><m id='Q7B'>Yes</m>"), std::string::npos) << stage.Log();

    // The empty first line must give no message, and the carriage return must not end up in the
    // text.
    stage.AddResource("lines.txt", "\nQ1 See [IMG] & tell\r\n");
    stage.Load(R"(<object><ReadTxtAndCreateMessages rawText="lines"/></object>)");
    // The routine logs a frame after it has started, so one frame might not be enough.
    stage.Frame(2);
    EXPECT_NE(stage.Log().find("<message id=\"Q1\"><language type=\"PT\">See [IMG:Q1] &amp; tell</language></message>"), std::string::npos);
}
