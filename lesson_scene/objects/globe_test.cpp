#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "lesson_scene/camera/main_camera.h"
#include "lesson_scene/objects/globe.h"
#include "lesson_scene/objects/globe_pin.h"

TEST(Dbg, Pin) {
    Stage stage;
    stage.Load(R"(<object name="Camera" tag="MainCamera" position="0 0 6" rotation="0 180 0"><Camera/><QelMainCameraManager/></object>)");
    auto* globe = stage.Load<QelLessonObjGlobeMap>(R"(<object use="Globe"/>)");
    globe->ApplySetup({{{{"type", "pin"}, {"x-coord", "-9"}, {"y-coord", "38"}, {"panel-mode", "always"}}, "Lisbon"}});
    for (int i = 0; i < 3; ++i) {
        stage.Frame();
        auto* pin = globe->pins[0]->Get<QelLessonObjPinOnMap>();
        auto* t = pin->textPanelPrefab->transform;
        const Vec3 h = pin->pinHead->transform->Position(), p = t->Position(), e = t->Euler(), s = t->Scale();
        printf("head %f %f %f panel %f %f %f euler %f %f %f scale %f %f %f offset %f %f %f\n", h.x, h.y, h.z, p.x, p.y, p.z, e.x, e.y, e.z, s.x, s.y, s.z,
               pin->panelOffset.x, pin->panelOffset.y, pin->panelOffset.z);
    }
}
