#pragma once
#include "scene_lessons/interface/side_panel/content_menu.h"

// The handle of the side panel. A drag pulls the panel, a touch opens it.
class ContentMenuDragger : public Component, public IPointerDown, public IPotentialDrag, public IDrag, public IPointerUp, public IEndDrag, public IPointerClick {
public:
    using Place = RectTransform;

    bool dragged = false;
    float delta = 0;  // from the pointer to the handle
    Ref<Toggle> myToggle;
    bool wasOnWhenPressed = false;

    void OnStart() override { myToggle = Get<Toggle>(); }
    void OnPointerDown(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override { OnPointerDown(event); }  // a button on the handle took the press
    void OnDrag(PointerEvent& event) override;
    void OnPointerUp(PointerEvent&) override { ContentMenu::DraggerReleased(); }
    void OnEndDrag(PointerEvent&) override { ContentMenu::DraggerReleased(); }
    void OnPointerClick(PointerEvent& event) override;
};

// On the editor of the notes.
class NotesEditorGOHandler : public Component {
public:
    using Place = RectTransform;

    void EditButtonClicked();
    void SaveBtnClicked();
};

// Passes drags over its object on to the scene's "HtmlManager", by name.
class MainHtmlDragger : public Component, public IDrag {
public:
    using Place = RectTransform;

    Ref<SceneObject> main;

    void OnDrag(PointerEvent& event) override;
};
