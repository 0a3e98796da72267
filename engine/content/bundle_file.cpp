/*
 * Lists the files of a folder as the index of an asset bundle, packs folder and index into a zip
 * archive, and reads the index back from such an archive. Writing doesn't build the index itself:
 * the caller gets one from IndexOfFolder or fills its own, then hands it to WriteBundle. Both
 * directions share the JSON layout and its format number, so they must change together.
 */
#include "engine/content/bundle_file.h"

#include "engine/content/json.h"
#include "engine/core/text.h"

static constexpr int kFormat = 1;
static constexpr std::string_view kScenes = "scenes/", kSceneEnding = ".xml";

static void Collect(const std::string& folder, const std::string& prefix, BundleIndex& index) {
    for (const std::string& name : ListFiles(folder)) {
        const std::string path = prefix + name;
        // Cuts "scenes/Inside.xml", 17 characters, to the 17 - 7 - 4 = 6 of "Inside". A scene in a
        // deeper folder keeps that folder in its name: "scenes/a/B.xml" gives "a/B".
        if (path.starts_with(kScenes) && path.ends_with(kSceneEnding)) {
            index.scenes.push_back(path.substr(kScenes.size(), path.size() - kScenes.size() - kSceneEnding.size()));
        } else if (path != BundleIndex::kFile) {
            index.assets.push_back(path);
        }
    }
    for (const std::string& name : ListFolders(folder)) Collect(folder + "/" + name, prefix + name + "/", index);
}

BundleIndex IndexOfFolder(const std::string& folder, std::vector<std::string> needs) {
    BundleIndex index;
    index.needs = std::move(needs);
    Collect(folder, "", index);
    return index;
}

static Json ToJson(const std::vector<std::string>& texts) { return Json::Array({texts.begin(), texts.end()}); }

bool WriteBundle(const std::string& folder, const std::string& path, const BundleIndex& index, std::string* error) {
    const Json json = Json::Object({{"format", kFormat},
                                    {"assets", ToJson(index.assets)},
                                    {"scenes", ToJson(index.scenes)},
                                    {"needs", ToJson(index.needs)}});
    return WriteZip(folder, path, error, {BundleIndex::kFile, json.Write()});
}

static std::vector<std::string> Texts(const Json& json) {
    std::vector<std::string> texts;
    for (const Json& item : json.Items()) texts.push_back(item.Text());
    return texts;
}

std::optional<BundleIndex> ReadBundleIndex(const ZipArchive& archive, std::string& error) {
    if (!archive.Has(BundleIndex::kFile)) {
        error = "an archive without index is no asset bundle";
        return {};
    }
    const auto text = archive.ReadText(BundleIndex::kFile, &error);
    if (!text) return {};
    const Json json = Json::Parse(*text, &error);
    // Must match exactly: older and newer formats are both refused before any list is read.
    if (json["format"].Int() != kFormat) {
        error = Concat("the index has format ", json["format"].Int(), "; this app reads ", kFormat);
        return {};
    }
    // Filled by position, so the order must follow the fields of BundleIndex. All three are string
    // lists, and the compiler wouldn't notice a swap.
    return BundleIndex{Texts(json["assets"]), Texts(json["scenes"]), Texts(json["needs"])};
}
