/*
 * Turns the command line into one PackBundle call and prints the problems it returns, exiting with
 * 2 for bad usage, 1 for problems and 0 after a summary.
 */
#include <cstdio>

#include "engine/assets/bundle_packer.h"
#include "engine/content/bundle_file.h"
#include "engine/core/text.h"
#include "engine/platform/files.h"

static constexpr const char* kUsage = R"(pack_bundle FOLDER FILE [--needs BUNDLE]...

Packs the templates, models, pictures, sounds and scenes of a folder as an asset bundle. Its files may also use those of
the bundles that it needs. Whatever is wrong in the folder is told, and then nothing is packed.
)";

int main(int count, char** values) {
    std::vector<std::string> places, needs;
    for (int i = 1; i < count; ++i) {
        const std::string word = values[i];
        // A trailing --needs with no bundle after it fails this test and ends in the last branch,
        // like an unknown option.
        if (word == "--needs" && i + 1 < count) {
            needs.emplace_back(values[++i]);
        } else if (!word.starts_with("--")) {
            places.push_back(word);
        } else {
            // Emptying the list makes the size check below fail, even when two good paths came
            // first.
            places.clear();
            break;
        }
    }
    if (places.size() != 2) {
        std::fputs(kUsage, stderr);
        return 2;
    }
    const auto problems = PackBundle(places[0], places[1], needs);
    for (const DataProblem& problem : problems) std::printf("%s\n", problem.ToText().c_str());
    if (!problems.empty()) return 1;
    // The counts come from the folder, the size from the written file.
    const BundleIndex index = IndexOfFolder(places[0]);
    std::printf("%s: %zu assets, %zu scenes, %lld kB\n", places[1].c_str(), index.assets.size(), index.scenes.size(),
                static_cast<long long>(FileSize(places[1]).value_or(0) / 1000));
}
