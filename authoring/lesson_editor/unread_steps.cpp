/*
 * Cuts a long lesson's text into its steps and a frame in which each step keeps only its tag line,
 * title and end. CutSteps feeds the lines to a Cutter, which follows the nesting by depth, and
 * returns nothing as soon as a line doesn't fit its rules. ObjectsIn finds the 3D objects in a
 * step's text without building the step.
 */
#include "authoring/lesson_editor/unread_steps.h"

#include "lesson_player/core/reader.h"

static constexpr size_t kMostReadAtOnce = 12;

namespace {

class Cutter {
public:
    explicit Cutter(ITagSpecification& specs) : specs_(specs) {}

    bool Take(std::string_view line) {
        if (line.find('\r') != line.npos) return false;
        const bool isTag = line.starts_with('[');
        if (isTag) {
            isTitle_ = false;
            if (!TakeTag(line)) return false;
        } else if (isTitle_ && !line.starts_with("//")) {
            title_.append(line).append("\n");
        }
        // An empty step_ means that the line lies outside a step and belongs to the frame. A
        // step's closing line is held back for FinishStep, which adds it to both.
        std::string& place = step_.empty() ? cut_.frame : step_;
        if (!isStepDone_) place.append(line).append("\n");
        if (std::exchange(isStepDone_, false)) FinishStep(line);
        return true;
    }

    std::optional<CutLesson> Result() {
        // An unclosed tag gives no result, nor do 12 steps or fewer; cutting starts at 13.
        if (depth_ != 0 || cut_.steps.size() <= kMostReadAtOnce) return {};
        // Each line got a "\n", one more than the text had: "a\nb" became "a\nb\n".
        cut_.frame.pop_back();
        return std::move(cut_);
    }

private:
    bool TakeTag(std::string_view line) {
        const auto tag = ParseTagLine(line);
        const MCTag* known = tag ? specs_.GetTag(tag->name) : nullptr;
        if (!known || !tag->improper.empty()) return false;
        if (tag->name == "3DObject" && !tag->properties.Has("src")) return false;  // another step knows it, and may go
        if (tag->name == "Step") {
            // Depth 1 is directly inside the outermost container, so a step within a step is
            // refused.
            if (depth_ != 1 || !tag->properties.Has("id")) return false;
            step_ = "\n";  // now lines belong to it
            stepLine_ = line;
        }
        if (known->tagType == MCTag::DISPLAY) ++depth_;
        // Back at depth 1 with a step begun, this End closes that step and not a container inside
        // it.
        if (tag->name == "End") isStepDone_ = --depth_ == 1 && !step_.empty();
        isTitle_ = depth_ == 2 && (tag->name == "Config" || tag->name == "Label") && tag->properties.Get("type") == "step-title";
        return depth_ >= 0;
    }

    void FinishStep(std::string_view end) {
        step_.append(end).append("\n");
        // Drops the "\n" that TakeTag put in to make step_ non-empty.
        cut_.steps.push_back(step_.substr(1));
        // The title's Config line is written even if title_ is empty.
        cut_.frame += Concat(stepLine_, "\n[Config | type = step-title]\n", title_, end, "\n");
        step_.clear();
        title_.clear();
    }

    ITagSpecification& specs_;
    CutLesson cut_;
    std::string step_, stepLine_, title_;  // of the one that is being taken
    int depth_ = 0;
    bool isTitle_ = false, isStepDone_ = false;
};

}  // namespace

std::optional<CutLesson> CutSteps(const std::string& text, ITagSpecification& specs) {
    Cutter cutter(specs);
    for (const std::string_view line : Split(text, '\n')) {
        if (!cutter.Take(line)) return {};
    }
    return cutter.Result();
}

std::vector<TagProperties> ObjectsIn(const std::string& stepText) {
    std::vector<TagProperties> objects;
    for (const std::string_view line : Split(stepText, '\n')) {
        // A cheap test before parsing. The name is checked again below, as "3DObject" may also
        // stand in another tag's properties.
        if (!line.starts_with('[') || line.find("3DObject") == line.npos) continue;
        const auto tag = ParseTagLine(line);
        if (tag && tag->name == "3DObject") objects.push_back(tag->properties);
    }
    return objects;
}
