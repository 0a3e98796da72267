#pragma once
#include "authoring/lesson_editor/content_editor.h"

// A 3D object of a step. So far the editor keeps its declaration as it is and shows which one it is.
class QelMCObjectSetupEditor : public BasicModularContentEditor {
public:
    Ref<TextGraphic> title;

    const std::string& GetID() const { return objProperties.Get("id"); }
    const std::string& GetSource() const { return objProperties.Get("src"); }  // the package that it comes from
    void Initialize(const TagProperties& properties) override;
    std::string GetTextRepresentation() override;
};
