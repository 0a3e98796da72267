#pragma once
#include <map>
#include <string>
#include <string_view>

#include "engine/core/asset.h"
#include "engine/data/scene_reader.h"

// One variant of a template's objects.
struct MadeTemplate {
    MadeObjects objects;
    int count = 0, depth = 0;  // of its objects
    bool isFilled = false;  // false while its file is being read
};

// A file that objects are copied from: FindTemplate("Controls/Button")->Copy(parent).
class Template : public Asset {
public:
    Template(XmlDocument document, DataSource source) : document_(std::move(document)), source_(std::move(source)) {}
    ~Template() override { Unload(); }
    const MadeTemplate& Make();  // in the theme's current variant
    void Unload() override;

private:
    XmlDocument document_;
    DataSource source_;
    std::map<std::string, MadeTemplate> made_;
};

// For a `use` in a file; none with the reason where it can't be.
const MadeTemplate* UseTemplate(std::string_view name, std::string& reason);
