#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/scene_object.h"
#include "lesson_player/core/contracts.h"

// One kind of tag in an experience file.
struct MCTag {
    enum MCTagType { CONTENT, DISPLAY, CHOOSER, META };

    std::string tagID;
    MCTagType tagType = CONTENT;
    std::vector<std::string> acceptedProperties;  // "any" accepts every key

    bool Accepts(std::string_view key) const;
};

// One tag line of a file, taken apart.
struct TagLine {
    std::string text;  // as it was written
    std::string name;
    TagProperties properties;
    std::vector<std::string> improper;  // items that are no "key = value"
    std::vector<std::string> repeated;  // keys given twice; the last value counts
};

// A table of tags: the lesson player has one, the authoring tools another.
class ITagSpecification {
public:
    virtual ~ITagSpecification() = default;
    virtual SceneObject* GetTagPrefab(const std::string& id) = 0;  // the template of a tag or a style, or none
    virtual const MCTag* GetTag(std::string_view id) = 0;

    // Makes the element of a tag line: an object that carries an IQelModularContent. The reader asks for each tag but the
    // meta tags, also for those that GetTag doesn't know. A container has an "[End]" of its own, so its element has to be
    // an IQelMCDisplay. Where there is none, the reader says so and goes on without it.
    //
    // This one copies the template that the line asks for.
    virtual SceneObject* MakeElement(const TagLine& line, bool isContainer);

    // Hears of each line that no element gets: comments, tag lines that aren't closed, text outside of elements. It stands
    // before the next element that is made or the next container that is closed.
    virtual void KeepLine(const std::string& /*line*/) {}
};

class MCTagSpecs : public ITagSpecification {
public:
    static MCTagSpecs& GetInstance();
    static const std::vector<MCTag>& Tags();
    static const std::vector<std::pair<std::string, std::string>>& PrefabsByTagID();  // tag or style, template
    static const std::string& GetProperty(const TagProperties& properties, std::string_view propertyID) {
        return properties.Get(propertyID);
    }
    // The template of a step's layout by the value of its key "navigation"; "" for an unknown one.
    static std::string NavigationLayout(std::string_view navigation);

    SceneObject* GetTagPrefab(const std::string& id) override;
    const MCTag* GetTag(std::string_view id) override;
};
