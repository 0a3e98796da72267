/*
 * Writes a lesson's elements back to text together with the lines kept in their SourceLines.
 * WriteElement puts the kept lines around what the element says of itself; a container's own text
 * in turn comes from WriteTag, its children and WriteEnd.
 */
#include "authoring/lesson_editor/source_lines.h"

#include "authoring/lesson_editor/editor_tag.h"
#include "lesson_player/core/reader.h"

REGISTER_COMPONENT(SourceLines);

// A stray text is one only where no element is open to take it. Where an element came before it meanwhile, it becomes a remark.
static void WriteLines(std::string& text, const std::vector<std::string>& lines) {
    // After "[End]" a line "stray" can stay as it is. After an open "[Text]" it would be read as
    // that element's words, so it is written as "// stray". A tag line that doesn't parse also
    // ends the open element, so texts below it stay.
    bool isOutside = text.empty() || text.ends_with("[End]\n") || text.ends_with("[End]\n\n");
    for (const std::string& line : lines) {
        const bool isRemark = line.starts_with("//");
        if (line.starts_with('[') && !ParseTagLine(line)) isOutside = true;
        if (!isRemark && !isOutside) text += "// ";
        text += line;
        text += '\n';
    }
}

void WriteElement(std::string& text, SceneObject* element) {
    auto* tag = element ? element->Get<IQelMCEditorTag>() : nullptr;
    if (!tag || element->IsDoomed()) return;
    const auto* source = element->Get<SourceLines>();
    if (source) WriteLines(text, source->before);
    text += tag->GetTextRepresentation();
    if (!source || source->after.empty()) return;
    // The lesson's text ends without a line break, so one is added before the kept lines and the
    // last one is taken off again.
    text += '\n';
    WriteLines(text, source->after);
    text.pop_back();
}

void WriteElements(std::string& text, const std::vector<Ref<IQelModularContent>>& elements) {
    for (const auto& element : elements) WriteElement(text, element ? element->GetGO() : nullptr);
}

void WriteEnd(std::string& text, const SceneObject* container) {
    if (const auto* source = container->Get<SourceLines>()) WriteLines(text, source->atEnd);
    text += "[End]\n";
}

std::string WriteTag(const SceneObject* element, std::string_view tag, const TagProperties& properties, const std::string& content,
                     const std::vector<MCLabel>& labels) {
    const auto* source = element->Get<SourceLines>();
    std::string text = TagLineText(tag, properties, source ? source->improper : std::vector<std::string>());
    const size_t words = content.find_first_not_of('\n');  // nobody reads empty lines before them
    if (!Trim(content).empty()) text += AsContentLines(std::string_view(content).substr(words));
    for (const MCLabel& label : labels) text += label.GetTextRepresentation();
    return text;
}
