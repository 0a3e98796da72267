/*
 * Shows one special block of a 3D object as a card with a row for each parameter. Initialize ties
 * the card to a block by its type and its number among the blocks of that type, then fills the
 * rows. Each row shows the present value first and then listens for changes, which go through
 * SetValue into the block and are reported to the object's editor. The card keeps no copy of the
 * values, so the block remains the one source.
 */
#include "authoring/lesson_editor/special_config_card.h"

#include <cmath>

#include "authoring/lesson_editor/object_properties.h"
#include "authoring/lesson_editor/object_setup_editor.h"
#include "authoring/library/creator_manager.h"
#include "authoring/library/editor_selection.h"
#include "authoring/library/image_bank.h"
#include "authoring/library/popup.h"
#include "foundation/screens/color_picker.h"
#include "foundation/screens/list_picker.h"

using Card = EditorSpecialConfigCardGUIHandler;

REGISTER_COMPONENT(EditorSpecialConfigCardGUIHandler, FIELD(typeLabel), FIELD(contentRow), FIELD(contentInput), FIELD(deleteButton),
                   FIELD(stringParameterInputPrefab), FIELD(imageSrcParameterInputPrefab), FIELD(intParameterInputPrefab),
                   FIELD(floatParameterInputPrefab), FIELD(boolParameterInputPrefab), FIELD(colorParameterInputPrefab),
                   FIELD(listItemParameterInputPrefab));

static constexpr const char* kTerm = "config-parameter";

void Card::Initialize(const QelConfigurationEditorDescription& description, int number, QelMCObjectSetupEditor* object3D,
                      EditorObjectPropertiesGUIHandler* panel) {
    // These four must be set before anything below, as Block finds its label through them and the
    // rows ask the object's editor for their captions.
    type_ = description.type;
    number_ = number;
    myObjectEditor = object3D;
    panel_ = panel;
    typeLabel->SetText(object3D->GetTerm(kTerm, type_));
    contentRow->SetActive(description.requestValue);
    // Set silently, and before the listener is added, so that merely showing a card doesn't mark
    // the lesson as changed.
    contentInput->SetTextSilently(Block()->content);
    contentInput->onChange.Add(this, &Card::SetContent);
    for (const Parameter& parameter : description.parameters) AddParameter(parameter);
    deleteButton->onClick.Add(this, &Card::Delete);
}

// ---- the block ----

// Others may come and go before it.
MCLabel* Card::Block() {
    int number = 0;
    for (MCLabel& label : myObjectEditor->Blocks()) {
        if (label.Type() == type_ && number++ == number_) return &label;
    }
    return nullptr;
}

std::string Card::Value(const std::string& name) { return Block()->properties.Get(name); }

void Card::SetValue(const std::string& name, const std::string& value) {
    MCLabel* block = Block();
    // A value that already stands there isn't reported, so it causes no unsaved change.
    if (!block || (block->properties.Has(name) && block->properties.Get(name) == value)) return;
    // An empty value removes the key from the block instead of leaving it there with nothing
    // behind it.
    if (value.empty()) {
        block->properties.Remove(name);
    } else {
        block->properties.Set(name, value);
    }
    myObjectEditor->SpecialConfigWasModified();
}

void Card::SetContent(const std::string& content) {
    if (MCLabel* block = Block()) block->content = content;
    myObjectEditor->SpecialConfigWasModified();
}

void Card::Delete() {
    auto& blocks = myObjectEditor->Blocks();
    // The block lies in the vector itself, so its distance from the start is its index.
    if (MCLabel* block = Block()) blocks.erase(blocks.begin() + (block - blocks.data()));
    myObjectEditor->SpecialConfigWasModified();
    // The numbers of later cards no longer fit: with two pins, deleting number 0 turns number 1
    // into 0, while its card still looks for 1. So the panel has to show its cards again.
    panel_->ShowConfigs();
}

// ---- rows ----

template <class T>
static T* Part(SceneObject* row, std::string_view name) {
    // Looks at inactive parts as well and takes the first with that name. Names link this code to
    // the prefabs, so renaming a part there breaks the row and is logged here.
    for (T* part : row->GetAllBelowWithInactive<T>()) {
        if (part->object->Name() == name) return part;
    }
    LogError("A row of ", row->Name(), " has no ", name);
    return nullptr;
}

SceneObject* Card::AddRow(const Ref<SceneObject>& prefab, const Parameter& parameter) {
    // The copy goes beside its template, under the same parent, and is switched on whatever the
    // state of the template. It takes the parameter's name, by which a row can be found among the
    // others.
    SceneObject* row = prefab->Copy(prefab->Parent());
    row->SetName(parameter.name);
    row->SetActive(true);
    Part<TextGraphic>(row, "ParamName")->SetText(myObjectEditor->GetTerm(kTerm, parameter.name));
    return row;
}

void Card::AddParameter(const Parameter& parameter) {
    switch (parameter.valueType) {
        case Parameter::STRING: return AddText(parameter);
        case Parameter::INT:
        case Parameter::FLOAT: return AddNumber(parameter);
        case Parameter::BOOL: return AddSwitch(parameter);
        case Parameter::COLOR: return AddColor(parameter);
        case Parameter::LIST_ITEM: return AddChoice(parameter);
        case Parameter::IMG_SRC: return AddPicture(parameter);
    }
}

void Card::AddText(const Parameter& parameter) {
    auto* field = Part<InputField>(AddRow(stringParameterInputPrefab, parameter), "ValueInput");
    field->SetTextSilently(Value(parameter.name));
    // The name is copied into the callback, since the reference to the parameter is not kept
    // beyond this call.
    field->onChange.Add(this, [this, name = parameter.name](const std::string& text) { SetValue(name, text); });
}

void Card::AddNumber(const Parameter& parameter) {
    const bool isWhole = parameter.valueType == Parameter::INT;
    SceneObject* row = AddRow(isWhole ? intParameterInputPrefab : floatParameterInputPrefab, parameter);
    const Ref slider = Part<Slider>(row, "ValueSlider");
    const Ref field = Part<InputField>(row, "ValueInput");
    // Both controls write through this, so the block gets one format: 2.6 becomes "3" for a whole
    // number, and 10 becomes "10.00" otherwise.
    const auto write = [isWhole](float value) { return isWhole ? Concat(std::lround(value)) : FormatNumber(value, 2); };
    const auto value = ParseNumber(Value(parameter.name));
    slider->SetWholeNumbers(isWhole);
    slider->SetMin(isWhole ? float(parameter.minIntValue) : parameter.minFloatValue);
    slider->SetMax(isWhole ? float(parameter.maxIntValue) : parameter.maxFloatValue);
    // Where the block has no readable number, the slider stands at 0 and the field stays empty;
    // neither is written to the block until the author changes something.
    slider->SetValueSilently(value.value_or(0));
    field->SetTextSilently(value ? write(*value) : "");
    // Slider and field follow each other silently. If they set each other with notice, one change
    // would call the other's listener in turn.
    slider->onChange.Add(this, [this, field, write, name = parameter.name](float moved) {
        field->SetTextSilently(write(moved));
        SetValue(name, write(moved));
    });
    field->onChange.Add(this, [this, slider, write, name = parameter.name](const std::string& text) {
        const auto typed = ParseNumber(text);  // it may be only half written
        // While only "-" is typed, the block and the slider keep the last number. The field isn't
        // rewritten either: a typed "1.5" stays as it is, though the block gets "1.50".
        if (!typed) return;
        slider->SetValueSilently(*typed);
        SetValue(name, write(*typed));
    });
}

void Card::AddSwitch(const Parameter& parameter) {
    auto* toggle = Part<Toggle>(AddRow(boolParameterInputPrefab, parameter), "ValueInput");
    // A missing or unreadable value shows as off. It is written as "False" only when the author
    // switches, so the key then stays in the block.
    toggle->SetOnSilently(ParseTruth(Value(parameter.name)).value_or(false));
    toggle->onChange.Add(this, [this, name = parameter.name](bool isOn) { SetValue(name, isOn ? "True" : "False"); });
}

void Card::AddColor(const Parameter& parameter) {
    SceneObject* row = AddRow(colorParameterInputPrefab, parameter);
    const Ref preview = Part<Image>(row, "PreviewColor");
    // The grey only stands in on the screen for a missing or unreadable colour; the block isn't
    // touched.
    preview->SetColor(ParseColor(Value(parameter.name)).value_or(Color{0.5f, 0.5f, 0.5f, 1}));
    row->GetBelowWithInactive<Button>()->onClick.Add(this, [this, preview, name = parameter.name] {
        auto* picker = OpenPopup<QelColorPicker>("ColorPicker");
        if (!picker) return;
        const auto take = [this, preview, name](Color color) {
            preview->SetColor(color);
            SetValue(name, FormatColor(color));
        };
        // The picker starts from the shown colour. Its first callback belongs to the card and
        // stores a colour, and the second belongs to the picker and only closes it.
        picker->Show(preview->GetColor(), {this, take}, {picker, [picker](bool) { picker->object->Destroy(); }});
    });
}

void Card::AddChoice(const Parameter& parameter) {
    SceneObject* row = AddRow(listItemParameterInputPrefab, parameter);
    const Ref shown = Part<TextGraphic>(row, "ParamValue");
    const auto word = [this](const std::string& value) { return value.empty() ? "..." : myObjectEditor->GetTerm(kTerm, value); };
    shown->SetText(word(Value(parameter.name)));
    // The whole parameter is copied, as its list of values is needed when the button is pressed,
    // long after this call.
    row->GetBelowWithInactive<Button>()->onClick.Add(this, [this, shown, word, parameter] {
        std::vector<std::string> words;
        for (const std::string& value : parameter.possibleValuesList) words.push_back(word(value));
        const auto take = [this, shown, word, name = parameter.name](const std::string& value) {
            shown->SetText(word(value));
            SetValue(name, value);
        };
        // The author sees the words, but the block gets the value. Both lists must keep the same
        // order and length to match entry by entry. The present value is read at the press, so an
        // earlier choice is already included.
        QelListItemPickerManager::CreateSelectionGO({this, take}, parameter.possibleValuesList, Value(parameter.name), "", nullptr, words);
    });
}

void Card::AddPicture(const Parameter& parameter) {
    SceneObject* row = AddRow(imageSrcParameterInputPrefab, parameter);
    const Ref shown = Part<TextGraphic>(row, "ParamValue");
    const auto word = [](const std::string& name) { return name.empty() ? "..." : name; };
    shown->SetText(word(Value(parameter.name)));
    row->GetBelowWithInactive<Button>()->onClick.Add(this, [this, shown, word, name = parameter.name] {
        const auto take = [this, shown, word, name](const std::string& path) {  // closed without a choice: no picture
            // Only the file name goes into the block, not the path in the lesson's image folder.
            // An empty path stays empty, so SetValue removes the key and the row shows "...".
            const std::string picture = path.empty() ? "" : BankFileName(path, ".png");
            shown->SetText(word(picture));
            SetValue(name, picture);
        };
        ImageBankHandler::CreateImageBankSelector(CreatorManager::GetImageFolderPath(EditorSelection::experience), {this, take});
    });
}
