/*
 * Turns the text of a lesson into a tree of objects, line by line. OnStart chooses the file for
 * the language, and a Pass reads it: a tag line makes an element, [End] closes the innermost
 * container, and other lines go to the current element or to the block of a label. The stack of
 * open containers decides where a new element is put. Most mistakes are logged and read past, but
 * Fail ends the pass, and then there is no root to show.
 */
#include "lesson_player/core/reader.h"

#include <algorithm>
#include <map>
#include <set>

#include "foundation/screens/content_root.h"
#include "foundation/text/translator.h"
#include "lesson_player/core/lesson_scene_link.h"
#include "lesson_player/core/placeholder.h"
#include "lesson_player/core/viewer.h"

REGISTER_RECORD(MCSetupReader::FileOverrideByLanguageSetup, FIELD(language), FIELD(overrideFile));
REGISTER_COMPONENT(MCSetupReader, FIELD(descriptionFile), FIELD(overridesByLanguage));

// "[Image|src=a=b|big]" gives the name Image, the property src with the value "a=b", and "big" as
// improper. Without a closing bracket the result is empty.
std::optional<TagLine> ParseTagLine(std::string_view written) {
    const std::string_view line = Trim(written);
    if (line.size() < 2 || !line.ends_with(']')) return {};
    // The first character is cut off unchecked, so callers must have seen the opening bracket.
    const auto pieces = Split(line.substr(1, line.size() - 2), '|');
    TagLine tag{.text = std::string(written), .name = std::string(Trim(pieces[0]))};
    for (size_t i = 1; i < pieces.size(); ++i) {
        const size_t equals = pieces[i].find('=');  // more of them belong to the value, as in web addresses
        if (equals == std::string_view::npos) {
            tag.improper.emplace_back(pieces[i]);
            continue;
        }
        const std::string_view key = Trim(pieces[i].substr(0, equals));
        if (!tag.properties.Set(key, std::string(Trim(pieces[i].substr(equals + 1))))) tag.repeated.emplace_back(key);
    }
    return tag;
}

namespace {

// The state of one pass through a file.
class Pass {
public:
    explicit Pass(ITagSpecification& specs) : specs_(specs) {}

    SceneObject* Read(std::string_view text) {
        // Keeps a view of the whole text for FindUnknownContainers, while the parameter is eaten
        // up line by line. The text must outlive the pass.
        text_ = text;
        while (!failed_) {
            const size_t end = text.find('\n');
            std::string line(text.substr(0, end));
            std::erase(line, '\r');
            ++number_;
            ReadLine(line);
            // Checked after reading, so a last line without a line break is read as well.
            if (end == text.npos) break;
            text.remove_prefix(end + 1);
        }
        if (!failed_) CloseAll();
        if (mistakes_ > kMostTold) LogError("There are ", mistakes_ - kMostTold, " more mistakes in this file.");
        return failed_ ? nullptr : root_;
    }

private:
    static constexpr int kMostTold = 500;  // something that is no lesson at all would fill the log
    static constexpr std::string_view kStep = "Step";

    template <class... Parts>
    void Tell(LogLevel level, const Parts&... parts) {
        // Counts on beyond the limit, so that Read can tell the rest: of 520 mistakes 500 are
        // logged and 20 summed up.
        if (++mistakes_ <= kMostTold) Log(level, Concat(parts...));
    }

    void ReadLine(const std::string& line) {
        // The order matters: comments never get into a block, and a block goes before the element,
        // which stays current while its label is read.
        if (line.starts_with("//")) return specs_.KeepLine(line);
        if (line.starts_with('[')) return ReadTag(line);
        if (inBlock_) {
            block_ += line;
            block_ += '\n';
        } else if (element_) {
            element_->AppendContent(line);
        } else if (!Trim(line).empty()) {
            Tell(LogLevel::Error, "Unrecognized content, maybe we're missing a [Text] tag? In line ", number_, ": ", line);
            specs_.KeepLine(line);
        }
    }

    void ReadTag(const std::string& line) {
        // Has to come before the element is let go, because the block becomes a label of that
        // element.
        CloseBlock();
        // Labels and configs belong to the element above them and leave it open for more. Any
        // other tag finishes it.
        if (element_ && !line.starts_with("[Label") && !line.starts_with("[Config")) {
            element_->DoneAppending();
            element_ = nullptr;
        }
        auto tagLine = ParseTagLine(line);
        if (!tagLine) {
            Tell(LogLevel::Error, "Unclosed tag at line ", number_, ": ", line);
            return specs_.KeepLine(line);
        }
        for (const std::string& item : tagLine->improper) {
            Tell(LogLevel::Info, "Improper property description at line ", number_, ": ", line, " (property: ", item, ")");
        }
        for (const std::string& key : tagLine->repeated) {
            Tell(LogLevel::Info, "Property ", key, " given twice at line ", number_, ": ", line, " (the last one counts)");
        }
        const MCTag* tag = specs_.GetTag(tagLine->name);
        if (!tag) {
            Tell(LogLevel::Info, "Could not recognize the tag at line ", number_, ": ", line);
            return Open(*tagLine, IsUnknownContainer(tagLine->name), false);
        }
        ReportUnknownKeys(*tag, *tagLine, line);
        if (tag->tagType != MCTag::META) return Open(*tagLine, tag->tagType == MCTag::DISPLAY, true);
        if (tag->tagID == "End") return CloseContainer();
        if (tag->tagID == "Label" || tag->tagID == "Config") {
            inBlock_ = true;
            // The tag waits here until the next tag line or the end of the file closes its block.
            blockTag_ = std::move(*tagLine);
        }
    }

    // Only tells of the keys. Open still hands all properties to the element.
    void ReportUnknownKeys(const MCTag& tag, const TagLine& tagLine, const std::string& line) {
        static constexpr std::string_view kUniversal[] = {"parent", "parent-tab", "prefab-override"};
        for (const auto& [key, value] : tagLine.properties) {
            if (tag.Accepts(key) || std::ranges::find(kUniversal, key) != std::end(kUniversal)) continue;
            Tell(LogLevel::Error, "Unrecognized property ", key, " in tag ", tag.tagID, " at line ", number_, ": ", line);
        }
    }

    void CloseBlock() {
        // Clears the flag and leaves if there was no block, so this can be called before every
        // tag.
        if (!std::exchange(inBlock_, false)) return;
        if (element_) {
            element_->AddLabel({blockTag_.properties, FromContentLines(Trim(block_)), blockTag_.improper});
        } else {
            Tell(LogLevel::Info, "Dropping a block without an element before line ", number_);
            specs_.KeepLine(blockTag_.text);
            for (std::string_view line : Split(Trim(block_), '\n')) specs_.KeepLine(std::string(line));
        }
        block_.clear();
    }

    // ---- containers ----

    // A container whose "[End]" is still to come.
    struct OpenContainer {
        IQelMCDisplay* display;
        std::string name;
        int line;
    };

    void CloseContainer() {
        if (open_.empty()) return Fail("Could not find parent object. Maybe there is an extra [End] tag?");
        // Copied out first, since removing the entry destroys it.
        IQelMCDisplay* closed = open_.back().display;
        open_.pop_back();
        closed->ClosedTag();
    }

    void CloseForgotten() {
        Tell(LogLevel::Error, "The tag ", open_.back().name, " of line ", open_.back().line, " has no [End]. It is closed before line ", number_);
        CloseContainer();
    }

    // What a file that ends too early leaves open. Its last line counts as read.
    void CloseAll() {
        // From the inside out: the block belongs to the element, and the element to the innermost
        // container.
        CloseBlock();
        if (element_ && !open_.empty()) element_->DoneAppending();
        element_ = nullptr;
        ++number_;
        while (!open_.empty()) CloseForgotten();
    }

    // No step stands in another one, so whatever is open there lacks its "[End]".
    void CloseStepBefore(const std::string& name) {
        // With Panel, Step and Gallery open, a new Step closes the Gallery and the old Step but
        // not the Panel. As a Step is known to be open, the loop below can't empty the stack.
        if (name != kStep || std::ranges::find(open_, kStep, &OpenContainer::name) == open_.end()) return;
        while (open_.back().name != kStep) CloseForgotten();
        CloseForgotten();
    }

    // ---- elements ----

    // An element that can't be made leaves a placeholder, so that the "[End]" of a container still meets its own.
    SceneObject* MakeElement(const TagLine& line, bool isContainer, bool isKnown) {
        SceneObject* object = specs_.MakeElement(line, isContainer);
        if (object && object->Get<IQelModularContent>()) return object;
        if (object) object->Destroy();
        if (isKnown) Tell(LogLevel::Error, "No usable template for the tag ", line.name, " at line ", number_);
        // Null only for an unknown tag that is no container. Open then leaves it out, and text
        // lines below it have no element to go to.
        return isKnown || isContainer ? MakePlaceholder(line.name, isContainer) : nullptr;
    }

    void Open(const TagLine& line, bool isContainer, bool isKnown) {
        // Must come first, or the new step would be put into the one still open.
        CloseStepBefore(line.name);
        SceneObject* object = MakeElement(line, isContainer, isKnown);
        if (!object) return;
        element_ = object->Get<IQelModularContent>();
        element_->Initialize(line.properties);
        auto* display = object->Get<IQelMCDisplay>();
        // Everything else is put into the root, so the root has to be a display. After the failure
        // neither the loop nor CloseAll runs, so element_ is not used once its object is
        // destroyed.
        if (!root_ && !display) {
            object->Destroy();
            return Fail("The initial tag must be a display/content holder. Might we suggest a 'Panel'?");
        }
        // A root without open containers has met its [End] already, so nothing can hold this
        // element.
        if (root_ && open_.empty()) {
            object->Destroy();
            return Fail(Concat("No holder for content tag. Do you have an extra 'End' tag? At line ", number_, ": ", line.text));
        }
        if (!root_) {
            root_ = object;
        } else {
            // SetHolder may itself place the element, as QelMCLesson's does, so the display's own
            // placing follows it.
            element_->SetHolder(open_.back().display);
            open_.back().display->AddContentToDisplay(element_);
        }
        // Added only now, because the top of the stack had to be the parent until here.
        if (display) open_.push_back({display, line.name, number_});
    }

    // Whether a tag that the table lacks has an "[End]" of its own. It has when the file closes more containers than
    // its known tags open; otherwise its "[End]" would close another one.
    bool IsUnknownContainer(const std::string& name) {
        // The whole file is counted at the first unknown tag only, and the answer is kept for the
        // rest of the pass.
        if (!unknownContainers_) unknownContainers_ = FindUnknownContainers();
        return unknownContainers_->contains(name);
    }

    // Panel, Step, two unknown Gallery tags and four [End] leave a surplus of 4 - 2 = 2, which
    // matches the two, so Gallery is taken as a container.
    std::set<std::string> FindUnknownContainers() {
        int surplus = 0;  // ends without a known tag to close
        std::map<std::string, int> unknown;
        for (std::string_view line : Split(text_, '\n')) {
            const auto tagLine = line.starts_with('[') ? ParseTagLine(line) : std::nullopt;
            if (!tagLine) continue;
            const MCTag* tag = specs_.GetTag(tagLine->name);
            if (!tag) {
                ++unknown[tagLine->name];
            } else if (tag->tagID == "End") {
                ++surplus;
            } else if (tag->tagType == MCTag::DISPLAY) {
                --surplus;
            }
        }
        std::set<std::string> containers;
        for (const auto& [name, count] : unknown) {
            // A name is taken whole or not at all, in alphabetical order. A surplus of 3 with A
            // and B twice each takes A, and the 1 left is too little for B.
            if (count > surplus) continue;
            surplus -= count;
            containers.insert(name);
        }
        return containers;
    }

    void Fail(const std::string& message) {
        LogError(message);
        failed_ = true;
    }

    ITagSpecification& specs_;
    std::string_view text_;
    // Having no value means not counted yet, while an empty set means that there are none.
    std::optional<std::set<std::string>> unknownContainers_;
    Ref<SceneObject> root_;
    std::vector<OpenContainer> open_;  // the innermost one last
    // Gets the plain lines. Null before the first tag and after an [End].
    IQelModularContent* element_ = nullptr;
    TagLine blockTag_;
    std::string block_;  // the lines below it
    bool inBlock_ = false, failed_ = false;
    int number_ = 0, mistakes_ = 0;
};

}  // namespace

SceneObject* MCSetupReader::ReadFile(const std::string& fileContent, ITagSpecification& tagSpecs) {
    return Pass(tagSpecs).Read(fileContent);
}

void MCSetupReader::OnStart() {
    for (const auto& choice : overridesByLanguage) {
        // Without a match the file already set stays, and of several entries for one language the
        // last wins.
        if (choice.language == QelTranslator::language) descriptionFile = choice.overrideFile;
    }
    if (!descriptionFile) {
        return LogError("Could not find the description file txt! Maybe you did not inject it into the loader?");
    }
    // Before the reading, so that the 3D side is ready when elements are made.
    LessonScene::Get().Initialize();
    SceneObject* root = ReadFile(descriptionFile->text, MCTagSpecs::GetInstance());
    if (!root) return ExperienceViewerManager::ReportErrorAndReturnToMain("The experience can't be shown: " + descriptionFile->name);
    if (QelMCManager::instance) QelMCManager::instance->ShowContent(root);
}
