/*
 * Exercises the notes panel from the outside: clicks on its buttons and typed text go in, and the
 * file on the disk or the notes of a reopened panel are compared with what was expected. One plain
 * test covers the text format by itself, without a panel. The others share a fixture that loads
 * the panel onto a stage and shows or hides it, as notes are read when it appears and kept when it
 * goes. What is checked on the disk is the step's own folder, which the context ID names.
 */
#include "lesson_scene/notebook/step_notes.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/platform/files.h"
#include "engine/platform/picture.h"
#include "engine/testing/stage.h"
#include "engine/ui/file_picker.h"
#include "foundation/screens/dialogs.h"
#include "lesson_scene/notebook/notes_file.h"

// The third note is the hard one: its text holds lines that look like the format's own headings
// and must still come back as one text. Files that learners already have depend on the exact form
// checked here.
TEST(StepNotesFile, WhateverALearnerWritesComesBack) {
    const std::vector<StepNote> notes{{false, "first\n\nthird"}, {true, "/old/folder/img_1.png"}, {false, "[Img]\n/etc/passwd\n\\[Note] \\"}};
    EXPECT_EQ(ReadStepNotes(WriteStepNotes(notes)), notes);
    // What this line is read as doesn't matter here, just that writing and reading it again
    // changes nothing more.
    const std::vector<StepNote> odd = ReadStepNotes("\\[Img].png");
    EXPECT_EQ(ReadStepNotes(WriteStepNotes(odd)), odd);
    EXPECT_EQ(WriteStepNotes({{false, "abc"}}), "[Note]\nabc\n");
    // A line before the first heading counts as a picture, a note with nothing but blank lines is
    // dropped, and blank lines before a text are cut, so these five pieces end as three notes.
    EXPECT_EQ(ReadStepNotes("lost.png\n[Note]\n\n\n[Note] x\n\na\n[Img]\nb.png\n"),
              (std::vector<StepNote>{{true, "lost.png"}, {false, "a"}, {true, "b.png"}}));
}

namespace {

// The context is set before the panel is first shown, since the folder that is read on appearing
// is derived from it.
struct StepNotes : testing::Test {
    Stage stage;
    SceneObject* canvas = stage.Load(R"(<object name="OverlayCanvas" use="Style-Default/OverlayCanvas">
        <object name="Notes" use="Pieces/NotesPanel"/></object>)");
    QelStepNotesHandler* panel = canvas->GetBelowWithInactive<QelStepNotesHandler>();

    StepNotes() { panel->SetContextID("Moon_2"); }
    void Show(bool on) {
        panel->object->SetActive(on);
        stage.Frame(2);
    }
    void Write(const char* text) {
        panel->newTextInput->SetText(text);
        panel->addNewTextBtn->Click();
        stage.Frame();
    }
    static std::string Folder() { return PersistentFolder() + "/ClassNotes/Moon_2"; }
    static std::string File() { return Folder() + "/Notes.txt"; }
    template <class Note>
    Note* At(size_t index) { return dynamic_cast<Note*>(panel->notes[index].Get()); }
};

}  // namespace

TEST_F(StepNotes, AreThereAgainNextTime) {
    Show(true);
    Show(false);
    EXPECT_FALSE(FolderExists(Folder())) << "no notes, no folder";

    Show(true);
    EXPECT_FALSE(panel->addNewTextBtn->object->IsActive());
    Write("Seas without water");
    EXPECT_TRUE(panel->newTextInput->Text().empty());

    WriteBytes(PersistentFolder() + "/photo.png", EncodePng(Picture(6, 4)));
    panel->addNewImageBtn->Click();
    stage.Frame();
    ASSERT_TRUE(FilePicker::Shown());
    FilePicker::Shown()->Choose(PersistentFolder() + "/photo.png");
    // Picking runs as a routine over several frames, so the test waits for the second note instead
    // of counting frames.
    ASSERT_TRUE(stage.RunUntil([&] { return panel->notes.size() == 2; }));
    panel->newTextInput->SetText("typed, but not added");
    Show(false);
    EXPECT_TRUE(panel->HasNotes());

    Show(true);
    ASSERT_EQ(panel->notes.size(), 3u);
    EXPECT_EQ(At<QelStepNotesTextHandler>(0)->GetTextValue(), "Seas without water");
    EXPECT_EQ(At<QelStepNotesImgHandler>(1)->myImage->GetSprite()->Size(), Vec2(6, 4));
    EXPECT_EQ(At<QelStepNotesTextHandler>(2)->GetTextValue(), "typed, but not added");

    panel->SetEditModeOn(true);
    // Index 0 is right each time because a click takes its note out of the list at once. No frame
    // passes in here, so a removal put off to the next one would keep this loop from ending.
    while (!panel->notes.empty()) {
        if (auto* text = At<QelStepNotesTextHandler>(0)) {
            text->deleteBtn->Click();
        } else {
            At<QelStepNotesImgHandler>(0)->deleteBtn->Click();
        }
    }
    Show(false);
    EXPECT_FALSE(FolderExists(Folder()));
}

TEST_F(StepNotes, AreOnTheDiskAsSoonAsTheyAreAdded) {
    Show(true);
    Write("first");
    EXPECT_EQ(ReadText(File()), "[Note]\nfirst\n");
    Write("second");
    At<QelStepNotesTextHandler>(0)->deleteBtn->Click();
    EXPECT_EQ(ReadText(File()), "[Note]\nsecond\n");
}

TEST_F(StepNotes, SayWhenTheyCannotBeKept) {
    stage.Load("<object rect=\"fill\"><Canvas/><QelMCManager/></object>");
    // A plain file with the folder's name keeps the folder from being made, so both saves below
    // fail.
    WriteText(PersistentFolder() + "/ClassNotes", "in the way");
    Show(true);
    Write("first");
    Write("second");
    EXPECT_TRUE(stage.Logged("the notes aren't kept"));
    EXPECT_EQ(FindComponents<QelUIMessageHandler>().size(), 1u) << "once is enough";
}

TEST_F(StepNotes, TypedTextOutlivesDoneAndTheEndOfTheStep) {
    Show(true);
    Write("first");
    panel->newTextInput->SetText("second");
    panel->editModeOff->Click();
    EXPECT_EQ(ReadText(File()), "[Note]\nfirst\n[Note]\nsecond\n");

    panel->editModeOn->Click();
    panel->newTextInput->SetText("third");
    // The panel goes without being hidden first and still in edit mode, so the typed text has to
    // be kept on the way out.
    canvas->Destroy();
    stage.Frame(2);
    EXPECT_EQ(ReadText(File()), "[Note]\nfirst\n[Note]\nsecond\n[Note]\nthird\n");
}

TEST_F(StepNotes, NeverTouchOtherFiles) {
    const std::string other = PersistentFolder() + "/diary.png";
    WriteText(other, "mine");
    // The picture's path leads out of the notes' folder. It must survive a save unchanged, yet
    // neither showing nor deleting the note may touch the file it names.
    const std::string notes = Concat("[Note]\nkept\n[Img]\n", other, "\n");
    WriteText(File(), notes);
    Show(true);
    ASSERT_EQ(panel->notes.size(), 2u) << "a picture that is missing keeps its note";
    EXPECT_TRUE(At<QelStepNotesImgHandler>(1)->myImage->GetSprite());
    panel->SetEditModeOn(true);
    panel->SetEditModeOn(false);
    EXPECT_EQ(ReadText(File()), notes);
    EXPECT_FALSE(FileExists(Folder() + "/diary.png")) << "what stands in for it isn't kept";
    panel->SetEditModeOn(true);
    At<QelStepNotesImgHandler>(1)->deleteBtn->Click();
    Show(false);
    EXPECT_EQ(ReadText(other), "mine");
    EXPECT_EQ(ReadText(File()), "[Note]\nkept\n");
}

TEST_F(StepNotes, WhatCannotBeReadIsKept) {
    MakeFolder(Folder());
    std::filesystem::create_symlink("/proc/self/mem", File());  // a file that the system refuses to read
    Show(true);
    EXPECT_TRUE(stage.Logged("the notes can't be read and stay as they are"));
    // Closing without a new note must not write an empty list over the file. Once there is
    // something to keep, the unread file moves aside under another name, as checked below.
    Show(false);
    EXPECT_TRUE(FileExists(File()));

    Show(true);
    Write("new");
    Show(false);
    EXPECT_EQ(ReadText(File()), "[Note]\nnew\n");
    EXPECT_TRUE(FileExists(Folder() + "/Notes_unreadable.txt"));
}
