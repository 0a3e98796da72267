/*
 * Turns the step texts of an open scene into lesson files, one for each language found. The source
 * is the context bundle that the bundle tester has set, so a scene must have been opened with it
 * first. A text is first cut into steps by its "#id" lines; then each step is written with its
 * titles and text blocks, followed by the 3D object and the step's id.
 */
#include "developer_tools/step_text_converter.h"

#include <algorithm>

#include "authoring/library/creator_manager.h"
#include "developer_tools/bundle_tester.h"
#include "engine/core/world.h"
#include "engine/platform/files.h"

using Converter = ZZZStepContentReaderOfLegacy;

REGISTER_COMPONENT(ZZZStepContentReaderOfLegacy, FIELD(legacyPackageObjInclude), FIELD(experienceToCreateID), METHOD(ReadStepContents));

void Converter::ReadStepContents() {
    const auto context = ZZZTesterOfLegacyClasses::loadedContext;
    if (!context) return LogWarning("ZZZStepContentReaderOfLegacy: no context bundle is open.");
    const std::string folder = CreatorManager::GetExperienceRootFolderPath(experienceToCreateID);
    MakeFolder(folder);
    LogInfo("Folder path is ", folder);
    // A language without a name is handled in silence: neither its presence nor its absence is
    // logged.
    const struct { const char *ending, *language, *name; } files[] = {
        {"_EN", "en", nullptr}, {"_PT", "pt-BR", "PT"}, {"_PT_PT", "pt-PT", nullptr}, {"_ES", "es", "ES"}};
    for (const auto& [ending, language, name] : files) {
        // The scene's name is part of the asset's: Old with "_PT" gives "Old_PT". Another active
        // scene would lead to other assets.
        const std::string asset = ActiveSceneName() + ending;
        const auto source = context->Find<TextAsset>(asset);
        if (name) LogInfo(source ? "GOT " : "Could not get ", name, " text from  ", asset);
        if (!source) continue;
        const std::string text = ConvertLegacyTextToNewPatters(source->text);
        const std::string path = CreatorManager::GetMainTextFilePath(experienceToCreateID, language);
        // The write stands first in the condition, so it happens for every language that gets
        // here; just the message is kept to "es".
        if (WriteText(path, text) && std::string_view(language) == "es") LogInfo("WROTE TEXT TO ", path, " of length ", text.size());
    }
}

// ---- reading ----

// "#id" opens a step's text.
Converter::StepTexts Converter::ReadStepContentsForFile(const std::string& txtAsset) {
    StepTexts steps;
    std::string* open = nullptr;
    // Has to come before the ids are cut, where spaces and tabs alone are trimmed: "#3\r" would
    // otherwise give the id "3\r".
    const std::string text = ReplaceAll(txtAsset, "\r", "");
    for (const std::string_view line : Split(text, '\n')) {
        if (!line.starts_with('#')) {
            // Lines before the first id, or under a refused one, have no open step and are
            // dropped.
            if (open) open->append(Trim(line)).append("\n");
            continue;
        }
        // The position of the last visible character equals the length of the id, as "#" is at 0:
        // in "#12 " it is 2, which takes "12". A bare "#" gives 0 and so an empty id.
        const std::string id(line.substr(1, line.find_last_not_of(" \t")));
        // The first text of an id wins. An empty or repeated id closes the open step, and its
        // lines are lost until a new id comes.
        const bool isNew = !id.empty() && std::ranges::find(steps, id, &StepTexts::value_type::first) == steps.end();
        // This points into the vector, which may move its items when it grows. It grows on this
        // line alone, where the pointer is replaced too.
        open = isNew ? &steps.emplace_back(id, "").second : nullptr;
    }
    return steps;
}

// ---- writing ----

static void StartLine(std::string& text) {
    if (!text.ends_with('\n')) text += '\n';
}

// Writes the gathered lines as one block and empties it for the next. No line break is added at
// the end, so whatever follows must begin with one.
void Converter::AddCurrentTextBlock(std::string& builder, std::string& currentBlock) {
    if (currentBlock.empty()) return;
    StartLine(builder);
    builder += "[Text]\n" + currentBlock;
    currentBlock.clear();
}

void Converter::AddStepText(std::string& builder, const std::string& text) {
    constexpr std::string_view kTitle = "[Title]";
    std::string block;
    for (const std::string_view line : Split(Trim(text), '\n')) {
        if (line.starts_with(kTitle)) {
            // The text gathered so far goes out first, so that titles and texts keep their order.
            AddCurrentTextBlock(builder, block);
            StartLine(builder);
            builder += Concat("[Config | type = step-title]\n", line.substr(kTitle.size()), "\n");
        } else if (line.starts_with("[Image]")) {
            AddCurrentTextBlock(builder, block);
            LogError("********* ZZZStepContentReaderOfLegacy: We're still not interpreting [image] lines, TODO... Line is: ", line);
        } else {
            // Breaks go between lines, not after them; empty lines at the start of a block
            // therefore leave no trace.
            if (!block.empty()) block += '\n';
            block += line;
        }
    }
    AddCurrentTextBlock(builder, block);
}

std::string Converter::ConvertLegacyTextToNewPatters(const std::string& file) const {
    std::string text = "[Lesson]\n\n";
    for (const auto& [id, content] : ReadStepContentsForFile(file)) {
        text += Concat("[Step | id = ", id, "]\n");
        AddStepText(text, content);
        text += Concat("\n[3DObject | src = ", legacyPackageObjInclude, " | id = ", legacyPackageObjInclude,
                       " | remote = True | ownCamera = True | legacy = True | shared = True]\n[Config | type = stepID]\n", id, "\n[End]\n\n");
    }
    return text + "\n[End]\n";
}
