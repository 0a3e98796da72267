#pragma once
#include <map>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/data/resources.h"
#include "engine/data/scene_reader.h"

// One variant of a template's objects.
struct MadeTemplate {
    MadeObjects objects;
    int count = 0, depth = 0;  // of its objects
    int ownRefs = 0;           // from its own fields to its own objects and components
    bool isFilled = false;  // false while its file is being read
};

// A file that objects are copied from: FindTemplate("Controls/Button")->Copy(parent).
class Template : public Asset {
public:
    ~Template() override { Template::Unload(); }
    const MadeTemplate& Make();  // in the theme's current variant
    bool IsReferredTo() const;   // something keeps one of its objects or components to copy it later
    void Unload() override;

    virtual std::vector<AssetName> UsedAssets() const { return {}; }  // what making it will ask for
    // What is left to do on the main thread before it shows without a pause, piece by piece; false when all is done.
    virtual bool PrepareMore() { return false; }
    // Models hold clips, meshes and more, found as "NAME:PART".
    virtual std::shared_ptr<Asset> FindPart(const std::type_info& /*kind*/, std::string_view /*part*/) { return nullptr; }

protected:
    // All root objects, of which the first one counts. `onMade` runs when all exist, before their fields are read.
    virtual MadeObjects MakeObjects(void (*onMade)(MadeObjects& made)) = 0;

private:
    std::map<std::string, MadeTemplate> made_;
};

// For a `use` in a file; none with the reason where it can't be.
const MadeTemplate* UseTemplate(std::string_view name, std::string& reason);

std::vector<AssetName> UsedAssets(const XmlDocument& document);  // of a scene or template
