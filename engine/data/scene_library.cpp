/*
 * Loads scenes from XML beside the running frames and tells the engine where to find them. A
 * SceneFile goes through three stages: a background task reads and parses the file, IsReady
 * requests the assets that the document uses, and Make builds the objects. The second stage begins
 * only when IsReady is called after the first has ended. A static object hands the maker of
 * SceneFiles to SetSceneLibrary, and ReadBuildScenes fills the numbered list.
 */
#include "engine/data/scene_library.h"

#include <algorithm>
#include <atomic>

#include "engine/core/world.h"
#include "engine/data/problem.h"
#include "engine/data/resources.h"
#include "engine/data/scene_reader.h"
#include "engine/data/template.h"

namespace {

// Reading and parsing go on in another thread, also of the templates and models that the scene uses; the objects are
// made when it goes live.
class SceneFile final : public SceneContent {
public:
    // package_ is taken from the file before the body moves it away. The task shares ownership of
    // work_, so a SceneFile may be destroyed while reading still goes on.
    explicit SceneFile(ResourceFinding file) : package_(file.root->isContent ? file.root : nullptr) {
        RunInBackground([work = work_, file = std::move(file)] {
            if (auto read = file.Read()) {
                work->source = {read->path, read->Package()};
                work->document = XmlDocument::Parse(std::move(read->bytes));
            }
            // Set last, and also after a failed read: whoever sees it true may use source and
            // document without a lock.
            work->isRead = true;
        });
    }

    bool IsReady() override {
        if (!work_->isRead) return false;
        if (!std::exchange(isAsked_, true)) {
            const PackageScope scope(package_);
            for (const auto& [kind, name] : UsedAssets(work_->document)) used_.push_back(RequestAsset(*kind, name));
        }
        return AreFinished(used_);
    }
    float Progress() const override {
        if (!isAsked_) return 0.1f;
        float done = 1;
        for (const auto& request : used_) done += ProgressOf(*request);
        // The parsed file counts as one finished item, so the divisor is never zero. With three
        // assets, one of them done, this gives 0.1 + 0.8 * 2 / 4 = 0.5; with all done it stays at
        // 0.9.
        return 0.1f + 0.8f * done / float(used_.size() + 1);
    }
    bool HasFailed() const override {
        if (!work_->isRead || work_->document.Root()) return false;
        ReportProblem(work_->source.file, work_->document.ErrorLine(), work_->document.Error());
        return true;
    }
    std::vector<SceneObject*> Make() override { return ReadObjects(work_->document, work_->source).roots; }

private:
    struct Work {
        std::atomic<bool> isRead = false;
        XmlDocument document;
        DataSource source;
    };
    std::shared_ptr<Work> work_ = std::make_shared<Work>();
    std::shared_ptr<ResourceRoot> package_;
    std::vector<std::shared_ptr<AssetRequest>> used_;
    bool isAsked_ = false;
};

}  // namespace

// The app's own scenes come before those of packages.
static std::optional<ResourceFinding> FindScene(const std::string& name) {
    auto file = FindResource("scenes/" + name, ".xml");
    for (const auto& package : OpenPackages()) {
        if (file) break;
        const PackageScope scope(package);
        file = FindResource("scenes/" + name, ".xml");
    }
    return file;
}

static const struct SceneLibrarySetting {
    SceneLibrarySetting() {
        SetSceneLibrary([](const std::string& name) -> std::unique_ptr<SceneContent> {
            auto file = FindScene(name);
            if (!file) return nullptr;
            return std::make_unique<SceneFile>(std::move(*file));
        });
    }
} sceneLibrarySetting;

void ReadBuildScenes() {
    const auto file = FindResource("scenes", ".xml");
    const auto read = file ? file->Read() : std::nullopt;
    if (!read) return;
    const XmlDocument document = XmlDocument::Parse(read->bytes);
    if (!document.Root()) return ReportProblem(read->path, document.ErrorLine(), document.Error());
    std::vector<std::string> names;
    for (const XmlElement scene : document.Root().Children()) {
        names.emplace_back(scene.Attribute("name"));
        // A wrong entry is reported but keeps its place in names, so the numbers of the scenes
        // after it don't shift.
        if (scene.Name() != "scene" || !FindResource("scenes/" + names.back(), ".xml")) {
            ReportProblem(read->path, document.LineOf(scene, "name"), Concat("there is no scene \"", names.back(), "\""));
        }
    }
    SetBuildScenes(std::move(names));
}
