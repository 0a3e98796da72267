/*
 * Builds an empty object named after the missing tag, with the components the reader needs to go
 * on. A container also gets a vertical group and a display that takes in children.
 */
#include "lesson_player/core/placeholder.h"

#include "engine/ui/layout_group.h"
#include "lesson_player/core/content_element.h"

namespace {

class Placeholder : public QelModularContent {};

class PlaceholderPanel : public QelModularContent, public IQelMCDisplay {
public:
    SceneObject* GetGO() override { return object; }
    // Each child is placed at once, so ClosedTag has nothing left to do.
    void AddContentToDisplay(IQelModularContent* content) override { content->SetParent(MyRect(), false); }
    void ClosedTag() override {}
};

}  // namespace

SceneObject* MakePlaceholder(const std::string& tag, bool isContainer) {
    SceneObject* object = SceneObject::Create("Missing " + tag);
    object->Add<RectTransform>();
    if (!isContainer) {
        object->Add<Placeholder>();
        return object;
    }
    object->Add<VerticalGroup>();
    object->Add<PlaceholderPanel>();
    return object;
}
