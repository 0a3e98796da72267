/*
 * Plays a user of the file picker, with clicks and keys on a stage, and checks the rows it lists
 * and the answer it leaves. Each test gets a folder of small files; Ask opens the dialog there and
 * runs two frames before anything is looked at. Rows and Names read the scene anew at each call,
 * so that no test holds on to a row of an earlier listing.
 */
#include "engine/ui/file_picker.h"

#include <gtest/gtest.h>

#include "engine/platform/files.h"
#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"

class FilePickerTest : public testing::Test {
protected:
    FilePickerTest() {
        stage.Load(R"(<object rect="fill"><Canvas/></object>)");
        folder = stage.Folder() + "/files";
        // The names are out of order and differ in case, so that sorting and endings are put to
        // the test. The hidden picture fits the image filter and still must not be listed.
        for (const char* name : {"b.PNG", "a.jpg", "notes.txt", ".hidden.png", "More/deep.png"}) WriteText(Concat(folder, "/", name), "x");
    }
    FileAnswer Ask() {
        const FileAnswer answer = FilePicker::Ask({.title = "Load", .button = "Load", .filters = {{"Texts", {".txt"}}, {"Images", {".jpg", ".png"}}},
                                                   .defaultEnding = ".png", .folder = folder});
        stage.Frame(2);
        return answer;
    }
    static std::vector<Control*> Rows() {
        std::vector<Control*> rows;
        for (Control* control : FilePicker::Shown()->object->GetAllBelow<Control>()) {
            if (control->object->Name() == "Row") rows.push_back(control);
        }
        return rows;
    }
    static std::string Names() {
        std::string names;
        for (const Control* row : Rows()) names += row->CaptionText() + " ";
        return names;
    }
    void Click(const Control* control) { stage.Click(static_cast<RectTransform*>(control->transform)->WorldRect().Center()); }

    std::string folder;
    Stage stage;
};

TEST_F(FilePickerTest, TheUserFindsAFileByClicks) {
    const FileAnswer answer = Ask();
    EXPECT_EQ(Names(), "More a.jpg b.PNG ");
    auto* picker = FilePicker::Shown();
    EXPECT_FALSE(picker->confirm->Interactable());
    Click(Rows()[0]);
    stage.Frame();
    EXPECT_EQ(Names(), "deep.png ");
    EXPECT_EQ(FocusedObject(), picker->object) << "so that Escape still closes it";
    // The same place now holds deep.png. A click so soon after the one that opened the folder must
    // not count as the second click on a file, which would confirm it.
    Click(Rows()[0]);
    EXPECT_FALSE(answer.IsThere()) << "the folder was opened with two clicks";
    Click(picker->up);
    stage.Frame();
    Click(Rows()[2]);
    EXPECT_FALSE(answer.IsThere());
    Click(picker->confirm);
    EXPECT_TRUE(answer.HasSucceeded());
    EXPECT_EQ(answer.Path(), folder + "/b.PNG");
    EXPECT_EQ(FilePicker::Shown(), nullptr);
}

TEST_F(FilePickerTest, FiltersChangeWhatIsListed) {
    Ask();
    std::vector<Toggle*> filters;
    for (Toggle* toggle : FilePicker::Shown()->object->GetAllBelow<Toggle>()) {
        if (toggle->object->Name() == "Filter") filters.push_back(toggle);
    }
    // Two filters were given and allFiles adds the third. The one at 1 is on, being the first with
    // ".png".
    ASSERT_EQ(filters.size(), 3u);
    EXPECT_TRUE(filters[1]->IsOn());
    Click(filters[0]);
    EXPECT_EQ(Names(), "More notes.txt ");
    Click(filters[2]);
    EXPECT_EQ(Names(), "More a.jpg b.PNG notes.txt ");
}

TEST_F(FilePickerTest, ARoutineWaitsUntilItIsAnsweredOrGone) {
    const FileAnswer first = Ask();
    const FileAnswer second = Ask();  // takes its place
    EXPECT_TRUE(first.IsThere());
    EXPECT_FALSE(first.HasSucceeded());
    stage.PressKey(Key::Tab);
    stage.PressKey(Key::Escape);
    EXPECT_TRUE(second.IsThere());
    EXPECT_FALSE(second.HasSucceeded());

    const FileAnswer third = Ask();
    FilePicker::Shown()->Choose(folder + "/a.jpg");  // as tests of others do
    EXPECT_EQ(third.Path(), folder + "/a.jpg");
    const FileAnswer last = Ask();
    // A dialog that is destroyed must answer too, or a routine that waits for it would never go
    // on.
    FilePicker::Shown()->object->DestroyNow();
    EXPECT_TRUE(last.IsThere());
}
