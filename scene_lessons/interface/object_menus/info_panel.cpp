/*
 * Turns two translated texts into a title and a list of pieces, and lends that list to the shared
 * info window. Initialize reads the texts for `objectID`, InitializeContent builds the pieces from
 * them, and ToggleInfoPanel calls both in that order before it shows or hides. A change of a
 * control runs the listeners of its kind and then, if there were any, sends the message named in
 * its line. `showing` is also cleared from outside, through WindowWasHidden, when the window is
 * closed or another panel takes it.
 */
#include "scene_lessons/interface/object_menus/info_panel.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "foundation/core/style_manager.h"
#include "foundation/text/language_manager.h"
#include "scene_lessons/interface/markup/brackets.h"
#include "scene_lessons/interface/object_menus/info_window.h"

REGISTER_COMPONENT(MOInfoPanel, BASE(MOMenuBehaviour), FIELD(objectID), FIELD(translationFile), FIELD(messageTarget), METHOD(ToggleInfoPanel),
                   METHOD(ToggleOn), METHOD(ToggleOff));

// ---- its texts ----

// Somebody may give it another id while it is there.
void MOInfoPanel::Initialize() {
    // An empty id isn't taken as read: `readFor` starts empty too, and without the second test the
    // panel would stay enabled with no texts read.
    if (readFor == objectID && !objectID.empty()) return;
    readFor = objectID;
    title = LanguageManager::GetMessage(translationFile, objectID + "_TITLE", "Translation");
    info = LanguageManager::GetMessage(translationFile, objectID + "_INFO", "Translation");
    if (!title.empty() && !info.empty()) return;
    LogInfo("Imporperly set up MOInfoPanel, disabling self;");
    SetEnabled(false);
}

void MOInfoPanel::InitializeContent() {
    // Nothing is built on creation, only on the first show or the first change to the list, and
    // again once Initialize has read another id.
    if (builtFor == readFor) return;
    builtFor = readFor;
    for (const auto& item : ownItems) {
        if (item) item->Destroy();
    }
    ownItems.clear();
    contentById.clear();
    slidersById.clear();
    checkboxById.clear();
    // Set aside, since the loop below fills `contents` anew; pieces from AddContentToList return
    // at the end, behind those of the text.
    const auto added = std::exchange(contents, {});
    for (const std::string_view line : Split(info, '\n')) {
        const std::string text = BracesToTags(std::string(Trim(line)));
        if (!text.empty()) ReadLine(text);
    }
    // The old list held the destroyed pieces too; they may still exist at this point, so the
    // doomed ones are left out.
    std::ranges::copy_if(added, std::back_inserter(contents), [](const auto& piece) { return piece && !piece->object->IsDoomed(); });
}

// Only the beginning of a line decides, so "[Slider:Gap]" makes a slider and a line with an
// unknown tag ends up as a text.
void MOInfoPanel::ReadLine(const std::string& line) {
    if (line.starts_with("[Button")) return AddButton(line);
    if (line.starts_with("[Image")) return AddImage(line);
    if (line.starts_with("[Slider")) return AddSlider(line);
    if (line.starts_with("[Checkbox")) return AddCheckbox(line);
    if (line.starts_with("[Blank")) return void(AddItem("Blank", "Blank", ""));
    AddText(line);
}

// ---- its pieces ----

static std::string PrefabOf(const std::string& line, const char* otherwise) {
    const std::string named = BracketField(line, "Prefab");
    return named.empty() ? otherwise : named;
}

// A control names its own caption, which is preferred to the first text found below, as that may
// be another one.
static TextGraphic* LabelOf(SceneObject* item) {
    auto* control = item->GetBelowWithInactive<Control>();
    return control && control->caption ? control->caption.Get() : item->GetBelowWithInactive<TextGraphic>();
}

static void SetLabel(SceneObject* item, const std::string& text) {
    TextGraphic* label = LabelOf(item);
    if (!label) return;
    label->SetText(text);
    label->object->SetActive(true);
}

SceneObject* MOInfoPanel::AddItem(const std::string& prefab, const char* nameEnd, const std::string& id) {
    SceneObject* item = CopyOfStyleTemplate(prefab);
    auto* box = item ? item->Get<RectTransform>() : nullptr;
    if (!box) return nullptr;
    item->SetName(object->Name() + nameEnd);
    item->SetActive(false);  // until the window shows it
    contents.push_back(box);
    ownItems.push_back(item);
    // With the same id on two lines, the later piece replaces the earlier one in the lookup, while
    // both stay in `contents`.
    if (!id.empty()) contentById[id] = box;
    return item;
}

void MOInfoPanel::AddButton(const std::string& line) {
    const std::string value = BracketField(line, "Button"), message = BracketField(line, "Message");
    SceneObject* item = AddItem(PrefabOf(line, "MOInfoButton"), "BtnInfo", value);
    auto* button = item ? item->GetBelowWithInactive<Button>() : nullptr;
    if (!button) return;
    SetLabel(item, BracketField(line, "Title"));
    // The strings are captured by value, as they must outlive the line they were read from.
    button->onClick.Add(this, [this, value, message] { ButtonClickListener(value, message); });
}

void MOInfoPanel::AddImage(const std::string& line) {
    SceneObject* item = AddItem(PrefabOf(line, "MOInfoImage"), "ImageInfo", BracketField(line, "Image"));
    if (!item) return;
    if (auto* image = item->GetBelowWithInactive<Image>()) image->SetSprite(StyleManager::GetResource<Sprite>(BracketField(line, "Sprite")));
    const std::string caption = BracketField(line, "Title");
    if (!caption.empty()) SetLabel(item, caption);
}

void MOInfoPanel::AddSlider(const std::string& line) {
    const std::string id = BracketField(line, "Slider");
    SceneObject* item = AddItem(PrefabOf(line, "MOInfoSlider"), "SliderInfo", id);
    auto* slider = item ? item->GetBelowWithInactive<Slider>() : nullptr;
    if (!slider) return;
    const auto value = ParseNumber(BracketField(line, "Init"));
    if (!value) LogWarning("A slider without a value to begin with: ", line);
    // The beginning value reaches no listener; without a readable "Init" field the template's own
    // value stays.
    slider->SetValueSilently(value.value_or(slider->Value()));
    // The id of the listener is kept because SetSliderValue has to remove it later.
    slidersById[id] = {slider, Listen(slider, id, BracketField(line, "Message"))};
}

void MOInfoPanel::AddCheckbox(const std::string& line) {
    const std::string id = BracketField(line, "Checkbox");
    SceneObject* item = AddItem(PrefabOf(line, "MOInfoCheckbox"), "CheckInfo", id);
    auto* toggle = item ? item->GetBelowWithInactive<Toggle>() : nullptr;
    if (!toggle) return;
    const auto on = ParseTruth(BracketField(line, "Init"));
    if (!on) LogWarning("A check box without a state to begin with: ", line);
    toggle->SetOnSilently(on.value_or(toggle->IsOn()));
    SetLabel(item, BracketField(line, "Title"));
    checkboxById[id] = {toggle, Listen(toggle, id, BracketField(line, "Message"))};
}

void MOInfoPanel::AddText(std::string line) {
    std::string id;
    // "[Text:note]Hot core" gives the id "note" and the text "Hot core", so that the piece can be
    // found through GetContentById.
    if (line.starts_with("[Text:")) {
        id = BracketField(line, "Text");
        line = Without(line, Concat("[Text:", id, ']'));
    }
    SceneObject* item = AddItem("MOInfoText", "TextInfo", id);
    if (item) SetLabel(item, ReplaceAll(std::move(line), "<nbsp>", " "));
}

// ---- showing ----

void MOInfoPanel::ToggleInfoPanel(bool show) {
    Initialize();
    InitializeContent();
    if (show == showing) return;
    showing = show;
    if (!show) return MOInfoWindowManager::HideWindow();
    ShowAgain(title);
}

void MOInfoPanel::ToggleOn() {
    if (!showing && IsEnabled()) ToggleInfoPanel(true);
}

void MOInfoPanel::ToggleOff() {
    if (showing) ToggleInfoPanel(false);
}

// Hands over the same listener each time. The window calls a former listener only if it differs,
// so a refresh doesn't reset `showing`.
void MOInfoPanel::ShowAgain(const std::string& shownTitle) {
    MOInfoWindowManager::ShowInfo(objectID, shownTitle, contents, {this, &MOInfoPanel::WindowWasHidden});
}

void MOInfoPanel::AddContentToList(RectTransform* content, const std::string& newTitle) {
    InitializeContent();
    contents.push_back(content);
    if (showing) ShowAgain(newTitle);
}

// The piece isn't destroyed: showing the rest again makes the window switch off what isn't in the
// list.
void MOInfoPanel::RemoveContentFromList(RectTransform* content) {
    InitializeContent();
    std::erase_if(contents, [&](const auto& piece) { return piece.Get() == content; });
    if (showing) ShowAgain("");
}

// Finds only pieces made from lines with an id, and nothing before the first build.
RectTransform* MOInfoPanel::GetContentById(const std::string& id) const {
    const auto found = contentById.find(id);
    return found == contentById.end() ? nullptr : found->second.Get();
}

// ---- its controls ----

ListenerId MOInfoPanel::Listen(Slider* slider, const std::string& id, const std::string& message) {
    return slider->onChange.Add(this, [this, id, message](float value) { SliderChangeListener(id, value, message); });
}

ListenerId MOInfoPanel::Listen(Toggle* toggle, const std::string& id, const std::string& message) {
    return toggle->onChange.Add(this, [this, id, message](bool on) { CheckboxChangeListener(id, on, message); });
}

void MOInfoPanel::Send(const std::string& message, const Argument& value) {
    if (!message.empty()) (messageTarget ? messageTarget.Get() : object)->SendMessage(message, value);
}

template <class Listeners, class... Values>
static bool Tell(Listeners listeners, const Values&... values) {  // a copy: one may add another
    for (const auto& listener : listeners) listener(values...);
    return !listeners.empty();
}

void MOInfoPanel::ButtonClickListener(const std::string& param, const std::string& message) {
    if (Tell(clickListeners, param)) Send(message, {});
}

void MOInfoPanel::SliderChangeListener(const std::string& param, float value, const std::string& message) {
    if (Tell(sliderListeners, param, value)) Send(message, value);
}

void MOInfoPanel::CheckboxChangeListener(const std::string& param, bool value, const std::string& message) {
    if (Tell(checkboxListeners, param, value)) Send(message, value);
}

// Taking the old listener off and adding one with an empty message is what silences the line's
// message, as Send ignores an empty one. The new id goes back into `slidersById` through the
// reference, so a second call removes the right listener.
void MOInfoPanel::SetSliderValue(const std::string& sliderID, float value) {
    const auto found = slidersById.find(sliderID);
    if (found == slidersById.end() || !found->second.control) return;
    auto& [slider, listener] = found->second;
    slider->onChange.Remove(listener);
    slider->SetValueSilently(value);
    listener = Listen(slider, sliderID, "");
}

// Works as SetSliderValue does: those added by AddCheckboxListener still hear later changes, just
// the message is gone.
void MOInfoPanel::SetCheckboxValue(const std::string& checkboxID, bool value) {
    const auto found = checkboxById.find(checkboxID);
    if (found == checkboxById.end() || !found->second.control) return;
    auto& [toggle, listener] = found->second;
    toggle->onChange.Remove(listener);
    toggle->SetOnSilently(value);
    listener = Listen(toggle, checkboxID, "");
}
