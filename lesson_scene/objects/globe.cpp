/*
 * Turns the "pin" blocks of a step into pins on a globe and describes such blocks to the lesson
 * editor. ApplySetup destroys the old pins, keeps a copy of the blocks and has CreateNewPin copy
 * the template for each "pin" block; the copy then reads the rest of the block in its Initialize.
 * After a change in the editor the kept blocks go through ApplySetup again, so pins are rebuilt,
 * not updated.
 */
#include "lesson_scene/objects/globe.h"

#include "lesson_scene/objects/globe_pin.h"

REGISTER_COMPONENT(QelLessonObjGlobeMap, FIELD(pinPrefab), FIELD(pinDist), OPEN_TO_CONTENT);

void QelLessonObjGlobeMap::ApplySetup(const std::vector<MCLabel>& configs) {
    for (const auto& pin : pins) {
        if (pin) pin->Destroy();
    }
    pins.clear();
    myConfigs = configs;
    for (const MCLabel& block : myConfigs) {
        // Blocks of other types are passed over and take no number: after pin, view, pin the
        // second pin is "pin1".
        if (block.Type() == "pin") CreateNewPin(block);
    }
}

// The pin hangs on what its template hangs on: it stands right on a tilted or turning globe, too. East is on the right
// for whoever looks at the globe.
void QelLessonObjGlobeMap::CreateNewPin(const MCLabel& block) {
    if (!pinPrefab) return LogError("QelLessonObjGlobeMap: ", object->Name(), " has no template for pins");
    // A key that is missing or not a number counts as 0, so "east" as x-coord gives the first
    // meridian.
    const float east = block.properties.Number("x-coord").value_or(0), north = block.properties.Number("y-coord").value_or(0);
    SceneObject* pin = pinPrefab->Copy(pinPrefab->Parent());
    pin->SetName(Concat("pin", pins.size()));
    // The right-hand turn acts first: it lifts forward by the latitude, then the other swings it
    // round the upright axis. With x-coord 90, y-coord 0 and the default pinDist the pin's local
    // position is (-0.89, 0, 0).
    const Quat turn = AboutAxis(kUp, -east) * AboutAxis(kRight, -north);
    pin->transform->SetLocalPosition(turn * kForward * pinDist);
    pin->transform->SetLocalRotation(turn * pin->transform->LocalRotation());
    pin->SetActive(true);
    if (auto* handler = pin->Get<QelLessonObjPinOnMap>()) handler->Initialize(block);
    pins.push_back(pin);
}

// ---- the lesson editor ----

void QelLessonObjGlobeMap::ConfigsWereChangedInEditor() { ApplySetup(std::vector<MCLabel>(myConfigs)); }

std::vector<QelConfigurationEditorDescription> QelLessonObjGlobeMap::GetSpecialConfigs() {
    using Parameter = QelConfigurationEditorParameter;
    return {{.type = "pin",
             .requestValue = true,
             .canHaveMultiple = true,
             .parameters = {
                 {.name = "panel-mode",
                  .required = true,
                  .valueType = Parameter::LIST_ITEM,
                  .possibleValuesList = {"always", "toggle", "hover", "hidden"}},
                 {.name = "image-src", .valueType = Parameter::IMG_SRC},
                 {.name = "x-coord", .required = true, .valueType = Parameter::FLOAT, .minFloatValue = -180, .maxFloatValue = 180},
                 {.name = "y-coord", .required = true, .valueType = Parameter::FLOAT, .minFloatValue = -90, .maxFloatValue = 90},
                 {.name = "color", .valueType = Parameter::COLOR},
                 {.name = "id", .required = true, .valueType = Parameter::STRING},
             }}};
}

MCLabel QelLessonObjGlobeMap::GetDefaultConfigOfType(const std::string& type) {
    // An unknown type is logged but still gets a block, which ApplySetup would pass over.
    if (type != "pin") LogError("Requesting default config of a unknown type: '", type, "'. This class only handles 'pin'.");
    return {{{"type", type}, {"panel-mode", "always"}, {"color", "#FF0000FF"}, {"x-coord", "10.00"}, {"y-coord", "12.00"}}, "..."};
}
