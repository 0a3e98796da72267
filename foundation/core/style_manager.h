#pragma once
#include <string>

#include "foundation/core/package_resources.h"
#include "foundation/core/resource_manager.h"

// Templates of the scene-based lessons come in styles, each in a folder of its own.
class StyleManager {
public:
    enum Style { Default, DefaultVertical, DarkStyle, LightStyle, SimpleHorizontal };

    static Style CurrentStyle();
    static void SetCurrentStyle(Style style);  // stored for the next runs
    static void Init();                        // reads the stored one, once a run
    static void ForgetForTests();

    // From the current style's folder, else from the default one.
    template <class T = SceneObject>
    static typename ResourceOf<T>::Type GetResource(const std::string& name) {
        Init();
        if (auto object = QelResourceManager::GetOverrideResource<T>(name)) return object;
        if (auto styled = ZorResources::Load<T>(Folder(CurrentStyle()) + name)) return styled;
        return ZorResources::Load<T>(Folder(Default) + name);
    }

private:
    static std::string Folder(Style style);
};
ENUM_NAMES(StyleManager::Style, Default, DefaultVertical, DarkStyle, LightStyle, SimpleHorizontal)
