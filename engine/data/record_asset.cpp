/*
 * Parses the file, fills the record through FieldReader, then lets prepare complain at the root
 * element's line.
 */
#include "engine/data/record_asset.h"

#include "engine/data/problem.h"

bool ReadRecordFile(ResourceFile file, const ClassInfo& info, void* record,
                    const std::function<void(const std::function<void(const std::string&)>&)>& prepare) {
    const XmlDocument document = XmlDocument::Parse(std::move(file.bytes));
    const XmlElement root = document.Root();
    if (!root) {
        ReportProblem(file.path, document.ErrorLine(), document.Error());
        return false;
    }
    if (root.Name() != info.name) return false;  // another kind of the same name
    // ReadRecord returns nothing, so a problem in a field is no reason for false: the asset still
    // loads with the fields that could be read.
    FieldReader(document, {file.path, file.Package()}).ReadRecord(record, info, root, nullptr);
    prepare([&](const std::string& text) { ReportProblem(file.path, document.LineOf(root), text); });
    return true;
}
