/*
 * Sets a frame's width by placing its side bones at plus and minus half of it: 3 puts them at 1.5
 * and -1.5. Init measures the template's own width, ApplySetup follows the step's blocks, and a
 * change in the editor returns to the own width before applying the kept blocks again.
 */
#include "lesson_scene/objects/picture_frame.h"

REGISTER_COMPONENT(QelLessonObjPictureFrame, FIELD(leftBone), FIELD(rightBone), OPEN_TO_CONTENT);

void QelLessonObjPictureFrame::Init(IQelMC3DObject* holder) {
    myObject = holder;
    // Taken from the right bone alone, which presumes that the sides stand evenly around the
    // middle.
    if (rightBone) ownWidth = 2 * rightBone->transform->LocalPosition().x;
}

void QelLessonObjPictureFrame::ApplySetup(const std::vector<MCLabel>& configs) {
    myConfigs = configs;
    // With several valid blocks the last one wins.
    for (const MCLabel& block : myConfigs) {
        const auto width = block.properties.Number("size-x");
        if (block.Type() == "width" && width) SetWidth(*width);
    }
}

void QelLessonObjPictureFrame::SetWidth(float width) {
    if (rightBone) rightBone->transform->SetLocalPosition({width / 2, 0, 0});
    if (leftBone) leftBone->transform->SetLocalPosition({-width / 2, 0, 0});
}

void QelLessonObjPictureFrame::ConfigsWereChangedInEditor() {
    if (ownWidth > 0) SetWidth(ownWidth);  // the block may have gone
    ApplySetup(std::vector<MCLabel>(myConfigs));
}

std::vector<QelConfigurationEditorDescription> QelLessonObjPictureFrame::GetSpecialConfigs() {
    using Parameter = QelConfigurationEditorParameter;
    return {
        {.type = "width",
         .parameters = {{.name = "size-x", .required = true, .valueType = Parameter::FLOAT, .minFloatValue = 0.1f, .maxFloatValue = 5}}}};
}

MCLabel QelLessonObjPictureFrame::GetDefaultConfigOfType(const std::string& type) {
    if (type != "width") LogError("Requesting default config of a unknown type: '", type, "'. This class only handles 'width'.");
    return {{{"type", type}}, "1.0"};
}
