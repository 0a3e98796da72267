#pragma once
#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/events.h"
#include "engine/ui/rect_transform.h"

class OMSlot;
class OMUIToken;
class OMWorldToken;

// The tokens and slots of one activity. The learner selects a token and clicks a slot, or drags one onto the other.
class OMUIGroup : public Component {
public:
    std::vector<Ref<OMUIToken>> tokens;  // empty: all active ones below it
    std::vector<Ref<OMSlot>> slots;
    Ref<TextGraphic> display;      // shows the selected token's description
    bool deactivateWorld = false;  // a reset hides the things that stand for tokens

    void Select(OMUIToken* token);  // again: none is selected
    void SelectSlot(OMSlot* slot);
    void Unselect();
    void Unselect(OMUIToken* token);
    OMUIToken* Selected() const { return selected; }
    void AddSlot(OMSlot* slot);
    void RemoveSlot(OMSlot* slot);
    void Reset();
    void UnselectCheck();  // a click on nothing

    void OnStart() override;

private:
    void Show(OMUIToken* token);

    Ref<OMUIToken> selected;
};

// A button that stands for something which slots take.
class OMUIToken : public Component {
public:
    Ref<Button> button;             // none: the one beside it
    Ref<RectTransform> menuToken;   // what leaves the menu with it; none: its own object
    std::string id;                 // empty: its object's name
    Ref<SceneObject> highlight;     // shown while it is selected
    Ref<RectTransform> dragToken;   // what is dragged out of the menu
    Ref<OMWorldToken> worldToken;
    Ref<OMUIGroup> group;
    std::string translationFileId = "Default";
    std::string description;
    bool tokenEnabled = true;

    const std::string& Id() const { return id; }
    bool TokenEnabled() const { return tokenEnabled; }
    bool IsSelected() const { return group && group->Selected() == this; }
    void SelfSelect();
    void Release();
    void SendTo(OMSlot* slot);
    void Show() { SetShown(true); }
    void Hide();
    void Enable() { SetUsable(true); }
    void Disable() { SetUsable(false); }
    void Reset();
    void Highlight() { SetHighlighted(true); }
    void UnHighlight() { SetHighlighted(false); }

    void OnCreate() override;

private:
    void SetShown(bool shown);
    void SetUsable(bool usable);
    void SetHighlighted(bool highlighted);
};

// Drags a token's picture onto slots in the scene.
class OMDragUIToken : public Component, public IBeginDrag, public IDrag, public IEndDrag {
public:
    Ref<OMUIToken> token;
    Ref<RectTransform> dragToken;
    Ref<Button> button;
    bool singleSlot = true;  // only the first slot under the pointer is offered it

    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;

    void OnCreate() override;
    void OnDisable() override { PutBack(); }

private:
    bool PutBack();  // false where nothing was dragged
    void OfferAt(Vec2 position);

    Vec2 startPos{0};
    Vec3 delta{0};  // from the pointer, in the canvas's own world: screen pixels
    bool isDragged = false;
};
