/*
 * Finds mistakes in data files by running them through the real loaders and gathering what those
 * report. CheckAll lists a whole root and CheckFile looks up one path; both hand their findings to
 * Check, which picks a loader by file ending and, for XML, by the root element's name. Reported
 * problems and logged errors end up in one ProblemList.
 */
#include "engine/data/check.h"

#include <algorithm>
#include <array>

#include "engine/core/log.h"
#include "engine/data/resources.h"
#include "engine/data/scene_library.h"
#include "engine/data/scene_reader.h"
#include "engine/data/theme.h"

// Reading is what brings out the complaints, so the objects made are destroyed at once without
// going live.
static void CheckObjects(const XmlDocument& document, const DataSource& source) {
    const MadeObjects made = ReadObjects(document, source);
    for (SceneObject* root : made.roots) root->DestroyNow();
    if (document.Root().Name() != "scene" && made.roots.size() > 1) {
        ReportProblem(source.file, 0, Concat(made.roots.size(), " objects; a template has one that holds the others"));
    }
}

static void CheckXml(ResourceFile file) {
    const XmlDocument document = XmlDocument::Parse(file.bytes);
    const XmlElement root = document.Root();
    if (!root) return ReportProblem(file.path, document.ErrorLine(), document.Error());
    const std::string_view name = root.Name();
    if (name == "scene" || name == "template" || name == "object") return CheckObjects(document, {file.path, file.Package()});
    if (name == "theme") {
        ReadTheme(file.bytes, file.path);
        return CheckTheme();
    }
    if (name == "scenes") return ReadBuildScenes();
    const auto kinds = AssetKinds();
    const auto kind = std::ranges::find(kinds, name, &AssetKind::name);
    if (kind != kinds.end()) kind->load(std::move(file));  // else a text in XML, which its reader understands
}

static void CheckOther(ResourceFile file) {
    for (const AssetKind& kind : AssetKinds()) {
        const auto endings = Split(kind.endings, ' ');
        const bool fits = std::ranges::any_of(endings, [&](std::string_view ending) { return file.path.ends_with(ending); });
        // There is no break, so a file whose ending fits two kinds is loaded by both. Kinds that
        // can't load on any thread are passed over.
        if (fits && kind.anyThread) kind.load(file);
    }
}

// What loaders write to the log counts, too.
class ErrorList {
public:
    // Holds the path by reference, so an error is booked on the file being read at that moment.
    // The sink reaches former_ through this, so the object has to stay where it was made.
    explicit ErrorList(ProblemList& list, std::string& file)
        : former_(SetLogSink([this, &list, &file](LogLevel level, const std::string& text) {
              if (level == LogLevel::Error) {
                  list.problems.push_back({file, 0, text});
              } else if (former_) {
                  former_(level, text);
              }
          })) {}
    ~ErrorList() { SetLogSink(std::move(former_)); }

private:
    LogSink former_;
};

static std::vector<DataProblem> Check(const std::vector<ResourceFinding>& files) {
    ProblemList list;
    std::string path;
    // Declared after the list and the path, so it is destroyed before them and the sink never
    // outlives what it refers to.
    const ErrorList errors(list, path);
    for (const ResourceFinding& found : files) {
        path = found.path;
        const PackageScope scope(found.root->isContent ? found.root : nullptr);
        auto file = found.Read();
        if (!file) continue;
        if (path.ends_with(".xml")) {
            CheckXml(std::move(*file));
        } else {
            CheckOther(std::move(*file));
        }
    }
    return std::move(list.problems);
}

static std::vector<DataProblem> CheckAll(const std::shared_ptr<ResourceRoot>& root) {
    std::vector<ResourceFinding> files;
    for (const std::string& path : root->List("")) files.push_back({root, path, path});
    return Check(files);
}

// Takes only the last of the resource roots, so there must be at least one.
std::vector<DataProblem> CheckData() { return CheckAll(ResourceRoots().back()); }
std::vector<DataProblem> CheckPackage(const std::shared_ptr<ResourceRoot>& package) { return CheckAll(package); }

std::vector<DataProblem> CheckFile(const std::string& path) {
    const auto found = FindResource(path, "");
    if (!found) return {{path, 0, "there is no such file"}};
    return Check({*found});
}
