#pragma once
#include "engine/render/orbit_rig.h"

// The author's own camera, a view below its object that is switched off until then. It looks around freely and changes
// nothing of the lesson.
class EditorCamera : public Component {
public:
    static Ref<EditorCamera> instance;

    void TakeOver();  // from where the picture is taken now
    void Rest();      // the step's own view is there again

    void OnCreate() override { instance = this; }
};
