/*
 * Makes editor objects for a lesson's tags by copying templates, and hands out the source lines
 * that belong to no element. Such lines gather in keptLines_ until MakeElement puts them before
 * its element, or TakeKeptLines or TakeLinesAfter stores them at a container's end or after the
 * root. Texts queued in keptSteps_ are used up in order, one for each Step made. This state
 * belongs to one shared instance, so the order of calls decides which element gets which lines.
 */
#include "authoring/lesson_editor/tag_specs.h"

#include <algorithm>

#include "authoring/lesson_editor/content_editor.h"
#include "authoring/lesson_editor/source_lines.h"
#include "authoring/lesson_editor/step_editor.h"
#include "foundation/core/resource_manager.h"

EditorTagSpecs& EditorTagSpecs::GetInstance() {
    static EditorTagSpecs instance;
    return instance;
}

// Also marks a tag without an editor of its own: MakeElement compares with it and may then take
// the container template instead.
static constexpr const char* kBasic = "BasicTagEditor";
static constexpr const char* kBasicContainer = "BasicContainerEditor";

// The search runs from the front, so the first row with an ID wins. Callers compare an iterator
// with end() from a second call, which is valid only because the list is static and both calls
// return the same object.
const std::vector<std::pair<std::string, std::string>>& EditorTagSpecs::PrefabsByTagID() {
    static const std::vector<std::pair<std::string, std::string>> prefabs{
        {"Lesson", "QelMCLessonEditor"},
        {"Step", "QelMCStepEditor"},
        {"TabsScreen", kBasic},
        {"Panel", kBasic},
        {"Carousel", kBasic},
        {"TextCarousel", kBasic},
        {"TextScrollPanel", kBasic},
        {"text-scroll-left", kBasic},
        {"text-scroll-center", kBasic},
        {"text-scroll-right", kBasic},
        {"text-scroll-bottom", kBasic},
        {"Title", kBasic},
        {"Text", "QelMCTextEditor"},
        {"Footnote", "QelMCFootnoteEditor"},
        {"Link", "QelMCLinkEditor"},
        {"Tooltip", "QelMCTooltipEditor"},
        {"Image", "QelMCImageEditor"},
        {"Audio", "QelMCAudioEditor"},
        {"Video", kBasic},
        {"Object", kBasic},
        {"Quiz", kBasic},
        {"Alternative", kBasic},
        {"Button", kBasic},
        {"Table", "QelMCTableEditor"},
        {"tr", "QelMCRowEditor"},
        {"td", "QelMCCellEditor"},
        {"LineBr", kBasic},
        {"line", kBasic},
        {"blankLine", kBasic},
        {"BarBr", kBasic},
        {"bar", kBasic},
        {"blankBar", kBasic},
        {"3DObject", "QelMCObjectSetupEditor"},
        {"HookButton", kBasic},
        {"HookSlider", "QelMCHook3DAnimSpeed"},
        {"HookToggle", "QelMCHook3DAnimToggle"},
        {"HookViewSelector", "QelHookViewSelectAddButton"},
        {"HookGeneralMessage", "QelMCGeneralMsgBtn"},
        {"HookFloatMessage", "QelMCFloatMsgSlider"},
        {"HookBoolMessage", "QelMCBoolMsgToggle"},
    };
    return prefabs;
}

// Takes the row as it stands: "Panel" gives the basic template here, even where MakeElement would
// choose the container's.
SceneObject* EditorTagSpecs::GetTagPrefab(const std::string& id) {
    const auto found = std::ranges::find(PrefabsByTagID(), id, &std::pair<std::string, std::string>::first);
    if (found != PrefabsByTagID().end()) return QelResourceManager::GetResource(found->second);
    LogError("Could not find tag prefab for ", id);
    return nullptr;
}

// keptSteps_ must not be empty, as front() and pop_front() need an element; MakeElement checks
// this before the call.
SceneObject* EditorTagSpecs::MakeUnreadStep() {
    SceneObject* object = SceneObject::Create("Step");
    object->Add<RectTransform>();
    object->Add<QelMCStepEditor>()->unreadText = std::move(keptSteps_.front());
    keptSteps_.pop_front();
    return object;
}

// A style or another template only changes how the element looks in the lesson; its tag says how it is edited.
SceneObject* EditorTagSpecs::MakeElement(const TagLine& line, bool isContainer) {
    const auto row = std::ranges::find(PrefabsByTagID(), line.name, &std::pair<std::string, std::string>::first);
    // Unlisted tags and those listed with kBasic are treated alike. "Quiz" gets the container
    // template if isContainer is set and the basic one if not, while "Table" gets QelMCTableEditor
    // either way.
    const bool hasOwn = row != PrefabsByTagID().end() && row->second != kBasic;
    const SceneObject* prefab = QelResourceManager::GetResource(hasOwn ? row->second : isContainer ? kBasicContainer : kBasic);
    if (!prefab) return nullptr;
    SceneObject* element = line.name == "Step" && !keptSteps_.empty() ? MakeUnreadStep() : prefab->Copy();
    auto* editor = element->Get<BasicModularContentEditor>();
    // A template used for many tags can't know its tag, so the copy is told here; one with a fixed
    // name keeps it.
    if (editor && editor->tagNameOverride == BasicModularContentEditor::kAnyTag) editor->tagNameOverride = line.name;
    if (keptLines_.empty() && line.improper.empty()) return element;
    auto* source = element->Add<SourceLines>();
    // The exchange leaves keptLines_ empty, or the next element would get the same lines again.
    source->before = std::exchange(keptLines_, {});
    source->improper = line.improper;
    return element;
}

SceneObject* EditorTagSpecs::MakeNew(const std::string& tag, const TagProperties& properties) {
    // A tag that GetTag doesn't know counts as no container.
    const MCTag* known = GetTag(tag);
    SceneObject* element = MakeElement({.name = tag}, known && known->tagType == MCTag::DISPLAY);
    auto* content = element ? element->Get<IQelModularContent>() : nullptr;
    if (!content) {
        LogError("EditorTagSpecs: no editor for ", tag);
        return nullptr;
    }
    content->Initialize(properties);
    return element;
}

void EditorTagSpecs::TakeKeptLines(SceneObject* container) {
    // The container may already have a SourceLines from MakeElement; GetOrAdd keeps its "before"
    // lines.
    if (!keptLines_.empty()) container->GetOrAdd<SourceLines>()->atEnd = std::exchange(keptLines_, {});
}

void EditorTagSpecs::TakeLinesAfter(SceneObject* root) {
    if (!keptLines_.empty()) root->GetOrAdd<SourceLines>()->after = std::exchange(keptLines_, {});
}
