#include "engine/data/scene_library.h"

#include <atomic>

#include "engine/core/world.h"
#include "engine/data/problem.h"
#include "engine/data/resources.h"
#include "engine/data/scene_reader.h"

namespace {

// Reading and parsing go on in another thread; the objects are made when the scene goes live.
class SceneFile final : public SceneContent {
public:
    explicit SceneFile(ResourceFinding file) {
        RunInBackground([work = work_, file = std::move(file)] {
            if (auto read = file.Read()) {
                work->source = {read->path, read->isContent};
                work->document = XmlDocument::Parse(std::move(read->bytes));
            }
            work->isRead = true;
        });
    }

    bool IsReady() override { return work_->isRead; }
    float Progress() const override { return work_->isRead ? 0.9f : 0.1f; }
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
};

}  // namespace

static const struct SceneLibrarySetting {
    SceneLibrarySetting() {
        SetSceneLibrary([](const std::string& name) -> std::unique_ptr<SceneContent> {
            auto file = FindResource("scenes/" + name, ".xml");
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
        if (scene.Name() != "scene" || !FindResource("scenes/" + names.back(), ".xml")) {
            ReportProblem(read->path, document.LineOf(scene, "name"), Concat("there is no scene \"", names.back(), "\""));
        }
    }
    SetBuildScenes(std::move(names));
}
