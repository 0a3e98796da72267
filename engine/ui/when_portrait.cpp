/*
 * Parses written field changes, and applies or undoes them as the size of the outermost canvas
 * changes. Each component is listed in Known() from construction, so FollowCanvases also reaches
 * those on inactive objects; it compares ShouldApply with isApplied_ and calls Undo or Apply.
 * Apply remembers in former_ the texts of fields that came out different, and Undo writes those
 * back, so changes made to other fields meanwhile stay.
 */
#include "engine/ui/when_portrait.h"

#include <algorithm>

#include "engine/core/world.h"
#include "engine/ui/canvas.h"

REGISTER_COMPONENT(WhenPortrait, FIELD(changes), OPEN_TO_CONTENT);
REGISTER_COMPONENT(WhenNarrow, BASE(WhenPortrait), FIELD(than), OPEN_TO_CONTENT);

// ---- what is written ----

static Component* Owner(const SceneObject& object, const ClassInfo& info) {
    return object.transform->Info().IsA(info) ? object.transform : object.Get(info);
}

static bool Fits(const FieldPath& path, std::string_view text, SceneObject* object) {
    if (!path.field) return ParseTruth(text).has_value();
    if (path.channel >= 0) return ParseNumber(text).has_value();
    // The text is tried on a temporary of the field's type rather than on the component.
    void* value = path.field->type->Make();
    const bool fits = path.field->type->FromText(value, text, object);
    path.field->type->Delete(value);
    return fits;
}

bool FieldChanges::Parse(std::string_view text, SceneObject* object, FieldChanges& changes, std::string& error) {
    // On failure the parts read before the fault stay in changes; FromText therefore parses into a
    // local one and moves it over only on success.
    changes = {.text = std::string(text)};
    for (std::string_view part : Split(text, ';')) {
        if (Trim(part).empty()) continue;
        const size_t colon = part.find(':');
        FieldPath path;
        if (colon == part.npos) {
            error = Concat("\"", Trim(part), "\" should read \"Class.field: value\"");
            return false;
        }
        if (!FieldPath::Parse(part.substr(0, colon), path, error)) return false;
        const std::string_view value = Trim(part.substr(colon + 1));
        // Without a class the path means the object's own active switch, which needs no owner.
        if (path.info && object && !Owner(*object, *path.info)) {
            error = Concat(object->Name(), " has no ", path.info->name);
            return false;
        }
        if (!Fits(path, value, object)) {
            error = Concat("\"", value, "\" is no value for ", Trim(part.substr(0, colon)));
            return false;
        }
        changes.all.push_back({path, std::string(value)});
    }
    return true;
}

using ChangesType = value_types::Pick<FieldChanges>::Type;

bool ChangesType::FromText(void* value, std::string_view text, SceneObject* from) const {
    FieldChanges changes;
    std::string error;
    if (!FieldChanges::Parse(text, from, changes, error)) return false;
    *static_cast<FieldChanges*>(value) = std::move(changes);
    return true;
}

std::string ChangesType::Complaint(std::string_view text, SceneObject* from) const {
    FieldChanges changes;
    std::string error;
    FieldChanges::Parse(text, from, changes, error);
    return error;
}

// ---- when ----

static std::list<WhenPortrait*>& Known() {
    // A static inside the function exists as soon as the first component is constructed, whatever
    // the order in which the files' own statics are set up.
    static std::list<WhenPortrait*> known;
    return known;
}

// The iterator stays valid while others come and go, so the destructor removes its entry without a
// search.
WhenPortrait::WhenPortrait() : place_(Known().insert(Known().end(), this)) {}
WhenPortrait::~WhenPortrait() { Known().erase(place_); }

const RectTransform* WhenPortrait::FindPage() const {
    const RectTransform* page = nullptr;
    // The walk doesn't stop at the first canvas, so the outermost one wins.
    for (const SceneObject* above = object; above; above = above->Parent()) {
        if (above->Get<Canvas>()) page = above->transform->As<RectTransform>();
    }
    return page;
}

bool WhenPortrait::ShouldApply() const {
    const RectTransform* page = FindPage();
    return page && IsEnabled() && Holds(page->Size());
}

void WhenPortrait::OnEnable() {
    hasPage_ = FindPage();
    if (ShouldApply() != isApplied_) isApplied_ ? Undo() : Apply();
}

static bool HaveCanvasesChanged() {
    static std::vector<Vec2> known;
    std::vector<Vec2> sizes;
    for (const Canvas* canvas : RunningCanvases()) sizes.push_back(canvas->transform->As<RectTransform>()->Size());
    // Each call replaces the known sizes, so a change is reported once; a second caller would miss
    // it.
    return std::exchange(known, sizes) != sizes;
}

// Before each layout. Those that no longer hold are undone first, the last one first: several may change one object.
void FollowCanvases() {
    const bool all = HaveCanvasesChanged();
    // Undo and Apply run code of other components, which may create or destroy entries of Known(),
    // so the candidates are gathered first and held by Ref.
    std::vector<Ref<WhenPortrait>> due;
    for (WhenPortrait* each : Known()) {
        // While the canvases keep their sizes, only those that haven't seen a page yet are looked
        // at, such as objects just put under one.
        if ((each->hasPage_ && !all) || !each->object || !each->object->IsInWorld() || each->object->IsDoomed()) continue;
        each->hasPage_ = each->FindPage();
        if (each->ShouldApply() != each->isApplied_) due.push_back(each);
    }
    for (size_t i = due.size(); i-- > 0;) {
        if (due[i] && due[i]->isApplied_) due[i]->Undo();
    }
    for (const auto& each : due) {
        // Asked again, because the changes made just before may have altered the answer.
        if (each && !each->isApplied_ && each->ShouldApply()) each->Apply();
    }
}
static const FrameTask follow(FrameStep::Layout, &FollowCanvases, -1);

// ---- the changes ----

// Some fields change others, as a rectangle's place does its size: so all that differ afterwards are remembered.
static std::vector<std::string> TextsOf(Component& component) {
    std::vector<std::string> texts;
    for (const Field& field : component.Info().Fields()) {
        texts.push_back(field.Reach(&component, false, [&](void* value) { return field.type->ToText(value); }));
    }
    return texts;
}

static void Write(Component& component, const Field& field, std::string_view text, int channel = -1) {
    field.Reach(&component, true, [&](void* value) {
        if (channel < 0) return field.type->FromText(value, text, component.object);
        field.type->SetChannel(value, channel, ParseNumber(text).value_or(0));
        return true;
    });
}

void WhenPortrait::ChangeComponent(Component& component) {
    const auto before = TextsOf(component);
    bool wroteFields = false;
    for (const auto& [path, value] : changes.all) {
        // Compared by component and not by class, since a base class and its derived class can
        // name the same one.
        if (!path.info || Owner(*object, *path.info) != &component) continue;
        if (path.field) {
            Write(component, *path.field, value, path.channel);
            wroteFields = true;
        } else {
            former_.push_back({path.info, nullptr, component.IsEnabled() ? "true" : "false"});
            component.SetEnabled(ParseTruth(value).value_or(true));
        }
    }
    if (!wroteFields) return;
    // Read before OnFieldsChanged, so what that call alters isn't remembered. A spacing changed
    // from 4 to 8 leaves an entry with the text of 4.
    const auto after = TextsOf(component);
    const auto& fields = component.Info().Fields();
    const auto note = [&](bool shorthands) {
        const size_t known = former_.size();
        for (size_t i = 0; i < fields.size(); ++i) {
            if (fields[i].isShorthand == shorthands && before[i] != after[i]) {
                former_.push_back({&component.Info(), &fields[i], before[i]});
            }
        }
        return former_.size() > known;
    };
    if (!note(false)) note(true);  // shorthands count where nothing else tells of the change
    component.OnFieldsChanged();
}

void WhenPortrait::Apply() {
    isApplied_ = true;
    former_.clear();
    std::vector<Ref<Component>> owners;
    for (const auto& change : changes.all) {
        Component* owner = change.path.info ? Owner(*object, *change.path.info) : nullptr;
        // Each owner is handled once, however many changes name it: a second pass would remember
        // its switch as already changed.
        if (owner && std::ranges::find(owners, owner, &Ref<Component>::Get) == owners.end()) owners.push_back(owner);
    }
    for (const auto& owner : owners) {
        if (owner) ChangeComponent(*owner);
    }
    wasActive_ = object->IsActiveSelf();
    for (const auto& change : changes.all) {
        if (!change.path.info) object->SetActive(ParseTruth(change.value).value_or(true));
    }
}

void WhenPortrait::Undo() {
    isApplied_ = false;
    std::vector<Ref<Component>> owners;
    for (const Former& former : std::exchange(former_, {})) {
        Component* owner = Owner(*object, *former.info);
        if (!owner) continue;
        if (former.field) {
            Write(*owner, *former.field, former.value);
            if (std::ranges::find(owners, owner, &Ref<Component>::Get) == owners.end()) owners.push_back(owner);
        } else {
            owner->SetEnabled(ParseTruth(former.value).value_or(true));
        }
    }
    // Told only after the former fields are back, once per component.
    for (const auto& owner : owners) {
        if (owner) owner->OnFieldsChanged();
    }
    const bool changesActivity = std::ranges::any_of(changes.all, [](const auto& change) { return !change.path.info; });
    if (changesActivity) object->SetActive(wasActive_);
}

// A copy of an applied original has the changed values in its fields, so it needs the former ones
// to undo them. The entries point to class data, not to the original's components, and so fit the
// copy.
void WhenPortrait::OnCopied(const Component& original) {
    const auto& from = static_cast<const WhenPortrait&>(original);
    former_ = from.former_;
    isApplied_ = from.isApplied_;
    wasActive_ = from.wasActive_;
}
