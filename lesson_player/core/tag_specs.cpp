/*
 * Holds the vocabulary of the lesson text: which tags exist, which keys they take, and which
 * resource each tag or style is built from. For a line of text, MakeElement first checks that the
 * tag is known, then picks a prefab by override, style or tag name, and returns a fresh copy. The
 * layouts around a step are looked up separately by their navigation name. The tables are fixed
 * and built at first use, and names are matched exactly, including upper and lower case.
 */
#include "lesson_player/core/tag_specs.h"

#include <algorithm>

#include "foundation/core/resource_manager.h"

// A tag that lists "any" takes whatever key it is given, whatever else it lists; one with an empty
// list takes none. "LineBr" accepts "style" but not "color".
bool MCTag::Accepts(std::string_view key) const {
    return std::ranges::any_of(acceptedProperties, [&](const std::string& each) { return each == key || each == "any"; });
}

SceneObject* ITagSpecification::MakeElement(const TagLine& line, bool /*isContainer*/) {
    // An unknown tag ends here without a message, before a style or override is looked at.
    if (!GetTag(line.name)) return nullptr;
    const TagProperties& properties = line.properties;
    // An override names the resource itself and goes past the table, so it also wins over a style.
    // A style replaces the tag's name as the key: "LineBr" alone gives QelMCSpacerBlankHorizontal,
    // with the style "line" it gives QelMCSpacerLineHorizontal. An unknown style doesn't fall back
    // to the tag's own prefab; the result is then null.
    const SceneObject* prefab = properties.Has("prefab-override") ? QelResourceManager::GetResource(properties.Get("prefab-override"))
                                                                  : GetTagPrefab(properties.Has("style") ? properties.Get("style") : line.name);
    // Copied because the resource is shared by each later use of the tag. The copy gets no parent
    // here, so the caller has to place it.
    return prefab ? prefab->Copy() : nullptr;
}

const std::vector<MCTag>& MCTagSpecs::Tags() {
    using enum MCTag::MCTagType;
    // GetTag hands out pointers into this vector, so it must stay unchanged once built. The META
    // tags have no prefab in the table below, and MakeElement gives null for them unless their
    // line brings a style or override that leads to one.
    static const std::vector<MCTag> tags{
        {"SelectorBundleGroup", DISPLAY, {"id", "style"}},
        {"BundleGroup", CONTENT, {"id", "style"}},
        {"TabsScreen", DISPLAY, {}},
        {"Panel", DISPLAY, {"height", "width", "height-px", "width-px"}},
        {"Carousel", DISPLAY, {"height", "width", "height-px", "width-px"}},
        {"TextCarousel", DISPLAY, {}},
        {"TextScrollPanel", DISPLAY, {"style"}},
        {"Quiz", DISPLAY, {}},
        {"Table", DISPLAY, {}},
        {"tr", DISPLAY, {}},
        {"td", CONTENT, {"h-align", "v-align", "font-size", "color", "bold", "italic", "underscore"}},
        {"Lesson", DISPLAY, {"id"}},
        {"Step", DISPLAY, {"id", "navigation", "scoring"}},
        {"End", META, {}},
        {"Label", META, {"btn", "text", "any"}},
        {"Config", META, {"type", "any"}},
        {"Text", CONTENT, {"height", "width", "height-px", "width-px", "h-align", "v-align", "font-size", "color", "bold", "italic", "underscore"}},
        {"Footnote", CONTENT, {"h-align", "font-size", "color", "bold", "italic", "underscore"}},
        {"Link", CONTENT, {"url"}},
        {"Tooltip", CONTENT, {}},
        {"Title", CONTENT, {"height", "width", "height-px", "width-px", "h-align", "v-align", "font-size"}},
        {"Alternative", CONTENT, {"id", "correct"}},
        {"Button", CONTENT, {"height", "width", "height-px", "width-px", "h-align", "v-align", "font-size"}},
        {"Image", CONTENT, {"src", "height", "width", "height-perc", "height-px", "width-px", "fit", "animation", "border", "popup", "min-zoom-perc", "max-zoom-perc"}},
        {"Audio", CONTENT, {"src"}},
        {"Video", CONTENT, {"src", "height", "width", "height-px", "width-px", "fit", "autoplay", "loop", "thumbnail"}},
        {"Object", CONTENT, {"src", "height", "width", "height-px", "width-px", "any"}},
        {"LineBr", CONTENT, {"height", "width", "height-px", "width-px", "style"}},
        {"BarBr", CONTENT, {"height", "width", "height-px", "width-px", "style"}},
        {"3DObject", CONTENT, {"any"}},
        {"HookViewSelector", CONTENT, {"any"}},
        {"HookButton", CONTENT, {"any"}},
        {"HookToggle", CONTENT, {"any"}},
        {"HookSlider", CONTENT, {"any"}},
        {"HookGeneralMessage", CONTENT, {"any"}},
        {"HookFloatMessage", CONTENT, {"any"}},
        {"HookBoolMessage", CONTENT, {"any"}},
    };
    return tags;
}

using NamePairs = std::vector<std::pair<std::string, std::string>>;

// Tags and styles share one set of keys, so a new style must not take the name of a tag or of
// another style: the first match wins, and a second entry would never be reached. Several keys may
// lead to the same prefab, as "TextScrollPanel" and "text-scroll-right" do.
const NamePairs& MCTagSpecs::PrefabsByTagID() {
    static const NamePairs prefabs{
        {"SelectorBundleGroup", "GroupSelectionScreen"},
        {"SelectorBundleGroupVertical", "GroupSelectionScreenVertical"},
        {"BundleGroup", "QelMCBundleGroupUIHandler"},
        {"BundleGroupVertical", "QelMCBundleGroupUIHandlerVertical"},
        {"Lesson", "QelLesson"},
        {"Step", "QelStep"},
        {"TabsScreen", "QelMCTabsScreen"},
        {"Panel", "QelMCSingleScreenPanel"},
        {"Carousel", "QelMCCarousel"},
        {"TextCarousel", "QelMCTextCarousel"},
        {"TextScrollPanel", "QelMCTextScrollPanel"},
        {"text-scroll-left", "QelMCTextScrollPanelLeft"},
        {"text-scroll-center", "QelMCTextScrollPanelCenter"},
        {"text-scroll-right", "QelMCTextScrollPanel"},
        {"text-scroll-bottom", "QelMCTextScrollPanelBottom"},
        {"Title", "QelMCTitle"},
        {"Text", "QelMCText"},
        {"Footnote", "QelMCFootnote"},
        {"Tooltip", "QelMCTooltip"},
        {"Link", "QelMCExternalLink"},
        {"Image", "QelMCImage"},
        {"Audio", "QelMCAudio"},
        {"Video", "QelMCVideo"},
        {"Object", "QelMCObject"},
        {"Quiz", "QelMCSingleAnswerQuiz"},
        {"Alternative", "QelMCQuizToggle"},
        {"Table", "QelMCTable"},
        {"tr", "QelMCRow"},
        {"td", "QelMCCell"},
        {"LineBr", "QelMCSpacerBlankHorizontal"},
        {"line", "QelMCSpacerLineHorizontal"},
        {"blankLine", "QelMCSpacerBlankHorizontal"},
        {"BarBr", "QelMCSpacerBlankVertical"},
        {"bar", "QelMCSpacerLineVertical"},
        {"blankBar", "QelMCSpacerBlankVertical"},
        {"3DObject", "Qel3DObjectSetup"},
        {"HookViewSelector", "QelHookViewSelect"},
        {"HookButton", "QelHookButton"},
        {"HookSlider", "QelHookSlider"},
        {"HookToggle", "QelHookCheckbox"},
        {"HookGeneralMessage", "QelHookGeneralMessage"},
        {"HookFloatMessage", "QelHookFloatMessage"},
        {"HookBoolMessage", "QelHookBoolMessage"},
    };
    return prefabs;
}

// Gives an empty string for an unknown name, which both callers test for, so no entry may have an
// empty value.
static std::string ValueOf(const NamePairs& pairs, std::string_view name) {
    const auto found = std::ranges::find(pairs, name, &NamePairs::value_type::first);
    return found == pairs.end() ? "" : found->second;
}

// Turns "tabs-left-and-3d" into "StepNavigation/TextTabsLeft3DRight". An unknown name gives an
// empty string and no message, which leaves the choice of a substitute to the caller.
std::string MCTagSpecs::NavigationLayout(std::string_view navigation) {
    static const NamePairs layouts{
        {"default", "DefaultNavigation"},
        {"top", "TopNavigation"},
        {"final", "FinalStepOverview"},
        {"initial", "InitStepOverview"},
        {"score-points", "ReportCardOverviewScore"},
        {"score-medal", "ReportCardOverviewMedal"},
        {"text-left-and-3d", "TextLeft3DRight"},
        {"text-right-and-3d", "TextRight3DLeft"},
        {"text-both-sides-and-3d", "TextSides3DCenter"},
        {"tabs-left-and-3d", "TextTabsLeft3DRight"},
    };
    const std::string name = ValueOf(layouts, navigation);
    // The folder is added only to a name that was found; otherwise the caller would get a bare
    // "StepNavigation/" and couldn't tell that the lookup failed.
    return name.empty() ? "" : "StepNavigation/" + name;
}

MCTagSpecs& MCTagSpecs::GetInstance() {
    // Made at the first call, which keeps it independent of the order in which other static
    // objects are set up.
    static MCTagSpecs instance;
    return instance;
}

// Null for an unknown tag. Otherwise the pointer leads into the static table: it stays valid while
// the program runs, and the caller doesn't own it.
const MCTag* MCTagSpecs::GetTag(std::string_view id) {
    const auto found = std::ranges::find(Tags(), id, &MCTag::tagID);
    return found == Tags().end() ? nullptr : &*found;
}

// Returns the resource itself and not a copy, so a caller that wants to change or place it has to
// copy it first, as MakeElement does. The message appears only when the table lacks the id.
SceneObject* MCTagSpecs::GetTagPrefab(const std::string& id) {
    const std::string name = ValueOf(PrefabsByTagID(), id);
    if (!name.empty()) return QelResourceManager::GetResource(name);
    LogError("Could not tag find prefab for ", id);
    return nullptr;
}
