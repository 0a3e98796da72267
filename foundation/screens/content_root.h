#pragma once
#include "engine/core/component.h"
#include "engine/ui/rect_transform.h"

// The rectangle that holds the screen's content and everything that opens over it. It lays all out anew when the
// screen's size changes.
class QelMCManager : public Component {
public:
    static Ref<QelMCManager> instance;  // of the current scene
    static SceneObject* ContentObject() {  // what opens over the screen stands in it
        if (!instance) return nullptr;
        return instance->myRect ? instance->myRect->object : instance->object;
    }

    Ref<RectTransform> myRect;  // none: its own
    int lastWidth = -1, lastHeigth = -1;

    void ShowContent(SceneObject* content);
    RectTransform* GetMainContentHolder() const { return myRect; }

    // After that many frames, and not before it is active.
    static void RebuildLayoutForElement(RectTransform* rt, int waitFrames);
    static void ForcefullyBlinkToRebuildLayout(RectTransform* rt, int waitFrames);

    void OnCreate() override;
    void OnUpdate() override;

private:
    static Routine Rebuild(Ref<RectTransform> rt, int waitFrames);
    static Routine Blink(Ref<RectTransform> rt, int waitFrames);
};
