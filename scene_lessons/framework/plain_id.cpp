/*
 * Refuses an id if a piece of it between slashes or backslashes is ".." after trimming.
 */
#include "scene_lessons/framework/plain_id.h"

#include "engine/core/log.h"

static bool LeadsElsewhere(std::string_view id) {
    for (size_t start = 0; start <= id.size();) {
        const size_t end = std::min(id.find_first_of("/\\", start), id.size());
        // Whole pieces are compared, so "a..b" passes while "a/ ../b" is refused.
        if (Trim(id.substr(start, end - start)) == "..") return true;
        start = end + 1;
    }
    return false;
}

bool IsPlainId(std::string_view id, std::string_view source) {
    if (!LeadsElsewhere(id)) return true;
    LogError(source, ": the id \"", id, "\" is refused, since it leads out of its folder");
    return false;
}
