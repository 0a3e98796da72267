#pragma once
#include <string>

#include "scene_lessons/camera_input/pointer/mover.h"
#include "scene_lessons/camera_input/pointer/pointer_reactions.h"

class PeriodicTable;

// An element of the periodic table. Its object's name ends with its atomic number in three digits and its symbol, such as
// "Element_008O"; the part that shows its colour is the first one below that is called "..._<the table's cubeCode>_...".
class PeriodicToken : public Component, public IHearsPointer {
public:
    Vec3 startPosition{0};  // home
    Ref<Mover> goMove;      // to the slot
    Ref<Mover> upMove;      // the lift
    Ref<PeriodicTable> table;  // without one the component goes
    Ref<Transform> cube;
    std::string code;       // "008O"
    int atomicNumber = 0;
    Color defaultColor;
    Ref<MouseHighlight> highlight;
    bool raised = false;
    bool isAway = false;  // on a slot, or on its way there

    void SingleClick();
    void Put();  // as a click does, even while the table takes none
    void Raise();
    void Lower();
    void LowerRaise() { raised ? Lower() : Raise(); }
    void Go();
    void GoTo(Transform* place);  // instead of the table's slot
    void Return();
    void SetColor(Color c);
    void SetColor(const std::string& c);  // "0.2;0.5;1"
    void ResetColor() { SetColor(defaultColor); }
    void EnableInterface();
    void DisableInterface();
    void Reset();
    void ColorFadeEnd() { ShowShell(false); }

    void PointerEntered(const ScenePointer&) override { ShowShell(true); }
    void OnCreate() override;

private:
    void GetCodeCube();
    void SetUpMovers();
    void CreateMouseHighlight();
    void ShowShell(bool show);
    Material* Paint() const;  // of the cube

    Ref<Renderer> shell;  // seen while it flashes only: a clear one would be drawn, too
};
