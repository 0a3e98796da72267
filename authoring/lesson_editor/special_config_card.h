#pragma once
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "lesson_scene/objects/object_contracts.h"

class EditorObjectPropertiesGUIHandler;
class QelMCObjectSetupEditor;

// A block that only one kind of 3D object has, such as a pin on a globe, with a row for each of its parameters. Each
// change shows at once on the live object.
class EditorSpecialConfigCardGUIHandler : public Component {
public:
    Ref<TextGraphic> typeLabel;
    Ref<SceneObject> contentRow;  // with the field below
    Ref<InputField> contentInput;
    Ref<Button> deleteButton;

    // Hidden rows, one for each kind of value. Their controls are found by name: "ParamName", "ValueInput", "ValueSlider",
    // "ParamValue", "PreviewColor".
    Ref<SceneObject> stringParameterInputPrefab, imageSrcParameterInputPrefab, intParameterInputPrefab, floatParameterInputPrefab,
        boolParameterInputPrefab, colorParameterInputPrefab, listItemParameterInputPrefab;

    // `number` counts the object's blocks of this type.
    void Initialize(const QelConfigurationEditorDescription& description, int number, QelMCObjectSetupEditor* object3D,
                    EditorObjectPropertiesGUIHandler* panel);

private:
    using Parameter = QelConfigurationEditorParameter;

    MCLabel* Block();
    std::string Value(const std::string& name);
    void SetValue(const std::string& name, const std::string& value);
    void SetContent(const std::string& content);
    void Delete();

    SceneObject* AddRow(const Ref<SceneObject>& prefab, const Parameter& parameter);
    void AddParameter(const Parameter& parameter);
    void AddText(const Parameter& parameter);
    void AddNumber(const Parameter& parameter);
    void AddSwitch(const Parameter& parameter);
    void AddColor(const Parameter& parameter);
    void AddChoice(const Parameter& parameter);
    void AddPicture(const Parameter& parameter);

    std::string type_;
    int number_ = 0;
    Ref<QelMCObjectSetupEditor> myObjectEditor;
    Ref<EditorObjectPropertiesGUIHandler> panel_;
};
