// The text of a model's setup: a line for each value.
#include <algorithm>

#include "authoring/model_editor/model_setup.h"
#include "engine/platform/files.h"

using View = ModelFBXSetup::ModelFBXViewSetup;
using Clip = ModelFBXSetup::ModelFBXAnimationSetup;

// Ties a key in the text to a view's field and to the setter for it. Writing reads the field
// directly, but reading must go through the setter, which hands the value on to the view's camera
// as well.
struct ViewNumber {
    std::string_view key;
    float View::*value;
    void (View::*set)(float);
};
// One table serves both directions, so a row added here is written and read. The order is that of
// the lines in the file. Renaming a key makes its lines in existing files go unrecognised, and the
// view keeps its default for it.
static constexpr ViewNumber kViewNumbers[] = {
    {"idealDist", &View::idealDist, &View::SetIdealDist},
    {"minZoom", &View::minZoom, &View::SetMinZoom},
    {"maxZoom", &View::maxZoom, &View::SetMaxZoom},
    {"verticalSpread", &View::verticalSpread, &View::SetVerticalSpread},
    {"initAngleX", &View::initAngleX, &View::SetInitialAngleX},
    {"initAngleY", &View::initAngleY, &View::SetInitialAngleY},
    {"angleLimitX", &View::angleLimitX, &View::SetAngleLimitX},
    {"angleMinY", &View::angleMinY, &View::SetAngleMinY},
    {"angleMaxY", &View::angleMaxY, &View::SetAngleMaxY},
};

// Unlike a view's numbers, these are assigned without a setter, so ReadTransform has to call
// ApplyTransform itself.
struct TransformVector {
    std::string_view key;
    Vec3 ModelFBXSetup::*value;
};
static constexpr TransformVector kVectors[] = {
    {"position", &ModelFBXSetup::position}, {"scale", &ModelFBXSetup::scale}, {"eulerRotation", &ModelFBXSetup::eulerRotation}};

// ---- writing ----

static std::string Text(Vec3 vector) { return Concat(vector.x, "|", vector.y, "|", vector.z); }
// Reading compares with "true" in lower case, so the capital letter makes no difference there.
static const char* Text(bool value) { return value ? "True" : "False"; }
// A line break inside a name would end its line, and the rest would be read as a line of its own.
// A name of two lines, "left" and "side", becomes "left side".
static std::string InOneLine(std::string text) {
    std::ranges::replace_if(text, [](char c) { return c == '\n' || c == '\r'; }, ' ');
    return text;
}

// The order matters for views: ReadView gives values to the view named last, so each view's name
// has to come before its other values.
std::string ModelFBXSetup::GetTextRepresentation() const {
    std::string text;
    const auto add = [&](const auto&... parts) { text += Concat(parts..., "\n"); };
    for (const TransformVector& each : kVectors) add(each.key, ":", Text(this->*each.value));
    for (size_t i = 0; i < animations.size(); ++i) {
        const Clip& clip = animations[i];
        // Written for whoever reads the file: ReadAnimation finds the clip by the number in the
        // key and doesn't use this name.
        add("anim", i, "_animFBXName:", InOneLine(clip.animFBXName));
        add("anim", i, "_isExportable:", Text(clip.isExportable));
        add("anim", i, "_exportName:", InOneLine(clip.exportName));
        add("anim", i, "_wrapAnim:", Text(clip.wrapAnim));
        add("anim", i, "_isDefault:", Text(clip.isDefault));
    }
    for (size_t i = 0; i < viewSetupList.size(); ++i) {
        const View& view = *viewSetupList[i];
        add("view", i, "_viewName:", InOneLine(view.viewName));
        add("view", i, "_scale:", view.scale);
        add("view", i, "_focusPoint:", Text(view.focusPoint));
        // Gives lines such as "view0_minZoom:0.5".
        for (const ViewNumber& each : kViewNumbers) add("view", i, "_", each.key, ":", view.*each.value);
    }
    return text;
}

// ---- reading ----

static std::optional<Vec3> ReadVector(std::string_view text) {
    // Exactly three parts are accepted: "1|2|3" gives (1, 2, 3), while "1|2" gives nothing rather
    // than a vector that is half filled.
    const auto parts = Split(text, '|');
    if (parts.size() != 3) return {};
    Vec3 vector;
    for (int i = 0; i < 3; ++i) {
        const auto number = ParseNumber(parts[size_t(i)]);
        if (!number) return {};
        vector[i] = *number;
    }
    return IsFinite(vector) ? std::optional(vector) : std::nullopt;
}

// False means that the file couldn't be read, and then nothing has been changed. Lines that can't
// be understood still give true.
bool ModelFBXSetup::InitWithFileValues(const std::string& newID, const std::string& filePath) {
    const auto content = ReadText(filePath);
    if (!content) return false;
    InitializeWithFileContent(newID, *content);
    return true;
}

// A line that doesn't fit the model, or can't be read, leaves the others as they are: the next save writes all anew.
void ModelFBXSetup::InitializeWithFileContent(const std::string& newID, const std::string& content) {
    id = newID;
    // Has to come before the lines are read: ReadAnimation fills in clips that are already listed
    // and adds none.
    InitializeAnimationsList();
    // With "\r" left at the end, "True\r" wouldn't count as true. The lines below are views into
    // this string, so it must outlive the loop.
    const std::string plain = ReplaceAll(content, "\r", "");
    for (const std::string_view line : Split(plain, '\n')) {
        // The first colon separates, so a name may contain others: "view0_viewName:Side: left"
        // gives "Side: left".
        const size_t colon = line.find(':');
        if (colon == line.npos) continue;
        const std::string_view key = line.substr(0, colon), value = line.substr(colon + 1);
        const size_t end = key.find('_');
        // In "anim12_wrapAnim" the underscore is at 6, so the two characters from 4 on give 12.
        // Requiring more than 4 also keeps the unsigned subtraction from wrapping around.
        const auto index = end != key.npos && end > 4 ? ParseInt(key.substr(4, end - 4)) : std::nullopt;
        if (!index) {
            ReadTransform(key, value);
        } else if (key.starts_with("anim")) {
            ReadAnimation(*index, key.substr(end + 1), value);
        } else if (key.starts_with("view")) {
            // The view's number is dropped, since the order of the lines tells which view is
            // meant.
            ReadView(key.substr(end + 1), value);
        }
    }
}

static void TellSkipped(const std::string& id, std::string_view key, std::string_view value) {
    LogWarning("ModelFBXSetup: in the setup of ", id, ", \"", key, "\" can't be \"", value, "\"");
}

// An unknown key is passed over silently, as stray lines end up here too. A known key with an
// unreadable value is logged and the field keeps what it had.
void ModelFBXSetup::ReadTransform(std::string_view key, std::string_view value) {
    const auto found = std::ranges::find(kVectors, key, &TransformVector::key);
    if (found == std::end(kVectors)) return;
    const auto vector = ReadVector(value);
    if (!vector) return TellSkipped(id, key, value);
    this->*found->value = *vector;
    ApplyTransform();
}

void ModelFBXSetup::ReadAnimation(int index, std::string_view key, std::string_view value) {
    // The file may list more clips than the model now has.
    if (index < 0 || index >= int(animations.size())) return TellSkipped(id, "anim", Concat(index));
    Clip& clip = animations[size_t(index)];
    const bool isTrue = ToLowerAscii(value) == "true";
    if (key == "exportName") clip.exportName = value;
    if (key == "isExportable") clip.isExportable = isTrue;
    if (key == "wrapAnim") clip.wrapAnim = isTrue;
    if (key == "isDefault") clip.isDefault = isTrue;
}

// All lines of a view follow the one with its name.
void ModelFBXSetup::ReadView(std::string_view key, std::string_view value) {
    // A name starts a new view, and the lines after it fill that view in.
    if (key == "viewName") {
        View* view = CreateNewView();
        if (!view) return;
        view->SetName(std::string(value));
        view->viewHandler->GetGO()->SetActive(false);
        return;
    }
    // A value ahead of the first name belongs to no view, and back() mustn't be called on an empty
    // list.
    if (viewSetupList.empty()) return TellSkipped(id, key, value);
    View& view = *viewSetupList.back();
    if (key == "focusPoint") {
        const auto point = ReadVector(value);
        return point ? view.SetFocusPoint(point->x, point->y, point->z) : TellSkipped(id, key, value);
    }
    // What remains is numeric, so the value is checked before the key is looked up. An unknown key
    // with a readable number is ignored without a warning.
    const auto number = ParseNumber(value);
    if (!number || !IsFinite(*number)) return TellSkipped(id, key, value);
    if (key == "scale") return view.SetScale(*number);
    const auto found = std::ranges::find(kViewNumbers, key, &ViewNumber::key);
    if (found != std::end(kViewNumbers)) (view.*found->set)(*number);
}
