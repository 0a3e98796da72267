#pragma once
#include "engine/render/orbit_rig.h"

// The author's own camera, on the object of the scene's orbit rig. It looks around freely and changes nothing of the
// lesson. While it rests it still shows the steps whose objects bring no view, as the lesson does.
class EditorCamera : public Component {
public:
    static Ref<EditorCamera> instance;

    void TakeOver();  // from where the picture is taken now
    void Rest();
    bool HasCamera() const { return isOn_; }

    void OnCreate() override { instance = this; }

private:
    void LookLike(const OrbitRig& rig);

    bool isOn_ = false;
};
