#pragma once
#include <list>

#include "engine/core/component.h"
#include "engine/core/field_path.h"
#include "engine/ui/rect_transform.h"

// Values for fields of an object's components: "RectTransform.rect: bottom-fill; VerticalGroup.spacing: 8; active: false".
struct FieldChanges {
    struct Change {
        FieldPath path;
        std::string value;
    };
    std::vector<Change> all;
    std::string text;  // as it was written

    static bool Parse(std::string_view text, SceneObject* object, FieldChanges& changes, std::string& error);
};

template <>
struct value_types::Pick<FieldChanges> {
    class Type final : public Basic<FieldChanges> {
    public:
        Type() : Basic(ValueType::Kind::Choice) {}
        std::string Name() const override { return "fields with values"; }
        std::string Complaint(std::string_view text, SceneObject* from) const override;
        bool FromText(void* value, std::string_view text, SceneObject* from) const override;
        std::string ToText(const void* value) const override { return static_cast<const FieldChanges*>(value)->text; }
    };
    static Type Make() { return {}; }
};

// Changes fields of the components beside it while the canvas above is taller than wide, and gives them back what they
// had when it no longer is. It does so on inactive objects, too.
class WhenPortrait : public Component {
public:
    using Place = RectTransform;

    FieldChanges changes;

    WhenPortrait();
    ~WhenPortrait() override;

    void OnEnable() override;
    void OnCopied(const Component& original) override;

protected:
    virtual bool Holds(Vec2 canvas) const { return canvas.y > canvas.x; }

private:
    friend void FollowCanvases();
    struct Former {
        const ClassInfo* info;
        const Field* field;  // none: the component's switch
        std::string value;
    };

    const RectTransform* FindPage() const;
    bool ShouldApply() const;
    void Apply();
    void Undo();
    void ChangeComponent(Component& component);

    std::list<WhenPortrait*>::iterator place_;
    std::vector<Former> former_;
    bool isApplied_ = false, wasActive_ = true;
    bool hasPage_ = false;  // it was under a canvas when last seen
};

// The same while the canvas is narrower than so many of its units, upright or not.
class WhenNarrow : public WhenPortrait {
public:
    float than = 1700;

protected:
    bool Holds(Vec2 canvas) const override { return canvas.x < than; }
};
