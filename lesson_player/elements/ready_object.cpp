/*
 * Copies the interface template named by the src property below this element. A missing src, an
 * unknown template or one without a RectTransform is logged, and the element is hidden instead.
 */
#include "lesson_player/elements/ready_object.h"

#include "foundation/core/resource_manager.h"

REGISTER_COMPONENT(QelMCObject, BASE(QelModularContent));

void QelMCObject::Initialize(const TagProperties& properties) {
    QelModularContent::Initialize(properties);
    const std::string& src = properties.Get("src");
    if (src.empty()) {
        LogError("No src property for Object, must specify object source.");
        return object->SetActive(false);
    }
    const SceneObject* prefab = QelResourceManager::GetResource(src);
    if (!prefab || !prefab->transform->As<RectTransform>()) {
        LogError("QelMCObject: there is no interface template ", src);
        return object->SetActive(false);
    }
    prefab->Copy(object);
}
