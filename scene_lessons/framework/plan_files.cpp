/*
 * Replaces lists of lesson plans with content from outside. One table gives the beginning, ending
 * and folder of the lists' names, and both functions walk it. TakeDroppedPlanFiles collects files
 * from the shared folder and hands their content to StorePlanFile, which writes it.
 */
#include "scene_lessons/framework/plan_files.h"

#include "engine/core/log.h"
#include "foundation/core/app_identity.h"
#include "foundation/core/file_helpers.h"

static constexpr size_t kLargest = 1 << 20;  // bytes: many times what a list needs

static constexpr struct {
    const char *beginning, *ending, *folder;
} kPlanFiles[] = {{"SDList_", ".txt", "SDs"}, {"SDs_", ".txt", "SDs"}, {"SDNames_", ".xml", "Translation"}};

bool StorePlanFile(std::string_view name, std::string_view content) {
    for (const auto& [beginning, ending, folder] : kPlanFiles) {
        const std::string file = beginning + GlobalSettings::rawAppName() + ending;
        // The given name is compared but never becomes part of the path, which is built from the
        // table. For the app "Heart" the first row accepts "SDList_Heart.txt@SDs".
        if (name != Concat(file, "@", folder)) continue;
        if (content.size() <= kLargest) return WriteText(Concat(FileHandler::ExternalPath(), folder, "/", file), content);
        LogError("SDLoader: ", name, " is too large to be a list of lesson plans");
        return false;
    }
    LogError("SDLoader: \"", name, "\" is refused, since only lists of lesson plans can be replaced");
    return false;
}

void TakeDroppedPlanFiles(const std::string& sharedFolder) {
    for (const auto& [beginning, ending, folder] : kPlanFiles) {
        const std::string name = beginning + GlobalSettings::rawAppName();
        const std::string dropped = Concat(sharedFolder, name, "_ext", ending, "@", folder);
        const auto size = FileSize(dropped);
        if (!size) continue;
        // The size is asked first, so that a huge file isn't read into memory.
        const auto content = *size <= int64_t(kLargest) ? ReadText(dropped) : std::nullopt;
        if (content) {
            StorePlanFile(Concat(name, ending, "@", folder), *content);
        } else {
            LogError("SDLoader: ", FileName(dropped), " can't be read or is too large to be a list of lesson plans");
        }
        // Refused files go too, or each later check would report them again.
        DeleteFile(dropped);
    }
}
