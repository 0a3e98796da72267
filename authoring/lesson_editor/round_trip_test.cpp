/*
 * Checks that a lesson survives being read and written by the editor. Save takes a text through
 * the editor's tag specs and back to text, while Play reads it with the player's specs and
 * describes the steps as one long string. Comparing these strings shows whether an edited lesson
 * still looks the same to a learner, and Difference cuts a failure down to the place where two
 * texts part.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "authoring/lesson_editor/source_lines.h"
#include "authoring/lesson_editor/tag_specs.h"
#include "catalogue/packages/remote_object_config.h"
#include "engine/platform/files.h"
#include "engine/testing/stage.h"
#include "engine/ui/image.h"
#include "engine/ui/layout_element.h"
#include "lesson_player/core/lesson.h"
#include "lesson_player/core/reader.h"
#include "lesson_player/core/step.h"
#include "lesson_player/core/viewer.h"
#include "lesson_player/elements/text.h"

namespace {

// All that a learner can see or hear of what an object and those below it show.
void Describe(std::string& told, SceneObject& object) {
    told += Concat(object.Name(), object.IsActiveSelf() ? "" : " (hidden)", "\n");
    if (const auto* text = object.Get<TextGraphic>()) {
        told += Concat("  \"", text->Text(), "\" ", text->FontSize(), " ", int(text->Align()), text->IsBold(), text->IsItalic(),
                       text->IsUnderlined(), FormatColor(text->GetColor()), "\n");
    }
    if (const auto* image = object.Get<Image>()) told += Concat("  corners ", image->radius.x, "\n");
    if (const auto* layout = object.Get<LayoutElement>()) told += Concat("  ", layout->preferredWidth, " ", layout->preferredHeight, "\n");
    if (const auto* fitter = object.Get<AspectFitter>()) told += Concat("  ", int(fitter->mode), " ", fitter->ratio, "\n");
    if (auto* element = object.Get<IQelModularContent>()) {
        for (const MCLabel& label : element->GetLabels()) {
            // An empty step title is left out, so a text that gains or loses one by saving still
            // compares as equal.
            const bool isEmptyTitle = label.Type() == "step-title" && label.content.empty();
            if (!isEmptyTitle) told += label.GetTextRepresentation();
        }
        // Only these properties are compared; a change to another one shows only if it alters
        // something described above.
        for (const char* key : {"src", "url", "popup", "navigation", "scoring", "id"}) told += Concat(element->GetProperties().Get(key), ";");
    }
    for (SceneObject* child : object.Children()) Describe(told, *child);
}

// Where two texts part, with what stands around it; "" where they don't.
std::string Difference(const std::string& a, const std::string& b) {
    // Stops at the end of the shorter text too, so a text that merely continues the other counts
    // as different. The excerpt starts 200 characters before that place: a mismatch at 250 prints
    // from 50, one at 120 from the beginning.
    const auto [inA, inB] = std::ranges::mismatch(a, b);
    if (inA == a.end() && inB == b.end()) return "";
    const size_t at = size_t(inA - a.begin()), from = at > 200 ? at - 200 : 0;
    return Concat("...", a.substr(from, 400), "\n---- became ----\n...", b.substr(from, 400));
}

class RoundTrip : public testing::Test {
protected:
    RoundTrip() {
        stage.SetScreen({1920, 1080});
        // This is a static, so an earlier test in the same process may have left another value in
        // it.
        QelMCText::h1FontSize = 0;
        stage.Load(R"(<object use="Controls/Screen"><QelMCManager/></object>)");
        // Elements ask the viewer for the package's files. This one never opens a lesson.
        SceneObject* viewer = SceneObject::Create("Viewer");
        // The object is made inactive before the manager is added to it. The instance and its
        // current experience are then set by hand, which is all that the elements need here.
        viewer->SetActive(false);
        ExperienceViewerManager::instance = viewer->Add<ExperienceViewerManager>();
        ExperienceViewerManager::instance->currExperience = &package;
    }
    ~RoundTrip() override {
        // A call uses up a message, so the loop ends once those caused by the texts are gone.
        while (stage.Logged("")) {}
        EditorTagSpecs::GetInstance().ForgetKeptLines();
    }

    // TakeLinesAfter must come before WriteElement: it hands the lines below the last "[End]" to
    // the root, which is where the writer looks for them.
    std::string Save(const std::string& text) {
        SceneObject* root = MCSetupReader::ReadFile(text, EditorTagSpecs::GetInstance());
        if (!root) return "none";
        EditorTagSpecs::GetInstance().TakeLinesAfter(root);
        std::string saved;
        WriteElement(saved, root);
        root->DestroyNow();
        return saved;
    }
    std::string Play(const std::string& text) {
        SceneObject* root = MCSetupReader::ReadFile(text, MCTagSpecs::GetInstance());
        auto* lesson = root ? root->Get<QelMCLesson>() : nullptr;
        if (!lesson) return "none";
        std::string told;
        for (QelMCStep* step : lesson->GetSteps()) {
            Describe(told, *step->object);
            // The 3D objects are told by their id and blocks, from what the step lists, rather
            // than by how they look.
            for (IQelMCObjectSetup* object3D : step->Get3DContent()) {
                told += object3D->GetID() + "\n";
                for (const MCLabel& label : object3D->GetMCLabels()) told += label.GetTextRepresentation();
            }
        }
        root->DestroyNow();
        return told;
    }

    Stage stage;
    RemoteObjectSetupConfig package{"", "Lesson", RemoteObjectSetupConfig::Experience, 1, ""};
};

TEST_F(RoundTrip, PublishedLessonsPlayAsBeforeAndSettleAtOnce) {
    const std::string packages = DataFolder() + "/../data_server/packages/";
    int lessons = 0;
    for (const std::string& id : ListFolders(packages)) {
        for (const std::string& version : ListFolders(packages + id)) {
            const std::string content = Concat(packages, id, "/", version, "/content");
            const std::vector<std::string> texts = ListFiles(content, ".txt");
            if (texts.empty()) continue;
            // The path of a made-up image leads to where the package expects its files: one step
            // up is the folder of images, two steps up the folder that takes the content. It is
            // emptied first, so that nothing of the lesson before remains.
            const std::string images = package.GetImagePathForExperienceImageSrc("x");
            const std::string here = ParentFolder(ParentFolder(images));
            DeleteFolder(here);
            ASSERT_TRUE(CopyPath(content, here, true));
            for (const std::string& name : texts) {
                const std::string original = ReadText(content + "/" + name).value_or("");
                const std::string saved = Save(original);
                // The first save may reword the original, so it isn't compared with it. What it
                // wrote must then stay the same with every further save.
                EXPECT_EQ(Difference(saved, Save(saved)), "") << name;
                const std::string before = Play(original);
                // Two texts that can't be read would both play as "none" and compare as equal; the
                // length rules that out.
                EXPECT_GT(before.size(), 1000u) << name;
                EXPECT_EQ(Difference(before, Play(saved)), "") << name;
                ++lessons;
            }
        }
    }
    // Without this the test would pass with an empty or misplaced packages folder.
    EXPECT_GT(lessons, 15);
}

TEST_F(RoundTrip, KeepsWhatNobodyUnderstands) {
    const std::string text =
        "// A remark\n[Lesson | id = a | odd]\n\n"
        "// about the step\n[Step | id = one | mood = calm]\n[Config | type = step-title | loose]\nOne\n"
        "// above a text\n[Text | prefab-override = Gone | style = none]\nHello\n [no tag]\n   [nor this]\n"
        "[Ghost | what = ever]\nits words\n"
        "[Panel | width = 0.5]\n[Text]\nin it\n[Gallery]\n[Text]\ndeep\n// at its end\n[End]\n[End]\nstray\n"
        "[Text | never closed\nmore stray\n"
        "[Quiz]\n[Config | type = question-text]\nWhy?\n[Alternative | correct = true]\nSo\n[End]\n"
        "// last of the step\n[End]\n\n"
        "// last of all\n[End]\n// below";
    // Stricter than the test above: here the very first save must give back each character,
    // including the indented lines, the tag that isn't closed and the remark below the end.
    EXPECT_EQ(Save(text), text);
}

}  // namespace
