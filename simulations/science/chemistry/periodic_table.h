#pragma once
#include <string>
#include <vector>

#include "engine/physics/collider.h"
#include "foundation/text/text_token.h"
#include "simulations/science/chemistry/electron_pool.h"

class PeriodicToken;

// Takes the clicks on elements in the table's place, as games do.
class IElementChooser {
public:
    virtual ~IElementChooser() = default;
    virtual void Choose(PeriodicToken& element) = 0;
};

// A periodic table whose elements can be lifted, put on a place to read about them, or filled with electrons.
class PeriodicTable : public Component {
public:
    enum class SelectMode { Raise, PutOnPlace, ElectroLine };  // what a click on an element does

    Ref<PeriodicToken> currentToken;  // the one on the slot
    float moveTime = 0.2f;            // seconds from home to the slot
    float raiseTime = 0.1f;           // seconds of the lift before, and of the drop after it
    float raiseAmount = 0.1f;
    Ref<Transform> slotPosition;      // none: the table itself
    bool takesSlotSize = false;       // an element grows on its way to the slot
    std::string cubeCode;             // in the name of each element's coloured part
    std::shared_ptr<Material> highlighMaterial;  // of the shell that flashes under the mouse; none: nothing does
    Color highlightColor;
    float highlightSize = 1.05f;
    float highlightTime = 0.5f;
    Ref<SceneObject> display;          // where an element is looked at
    bool focusOnDisplay = true;        // the camera goes there and back
    Ref<SceneObject> tableSelectable;  // shows the camera the whole table
    Ref<ElectroPool> electroPool;      // its parent is the panel of the exercise
    SelectMode currentMode = SelectMode::PutOnPlace;
    std::string tokenPrefix = "ELM_";
    Ref<TextXMLToken> displayDetails;
    bool interfaceEnabled = true;
    std::vector<Ref<PeriodicToken>> tokens;
    Ref<Collider> board;  // a drag there, or away from it, counts as a click
    Ref<IElementChooser> chooser;
    Event<> onChange;  // another element is on the slot, or none
    Event<> onReset;

    void Put(PeriodicToken* token);
    void PutOnPlace(PeriodicToken* token);
    void PutToken(PeriodicToken* token);
    void RemoveToken();
    static int GetTokenId(const PeriodicToken* token);

    void SetMode(SelectMode mode) { SetMode(mode, false); }
    void SetMode(SelectMode mode, bool resetView);
    void SetRaise() { ChooseMode(SelectMode::Raise); }
    void SetSelect() { ChooseMode(SelectMode::PutOnPlace); }
    void SetElec() { ChooseMode(SelectMode::ElectroLine); }
    void EnableInterface() { SwitchInterface(true); }
    void DisableInterface() { SwitchInterface(false); }
    void RegistryToken(PeriodicToken* token);
    void Reset();
    void ResetMode(const std::string& mode);  // "livre", "travado", "details", "exercelecline" or "autoelecline"

    Transform* GetRaise() { return Mark(_raiseTransform, "RaiseMarkUp", transform->Up() * raiseAmount); }
    Transform* GetRaiseZero() { return Mark(_raiseTransformZero, "RaiseMarkDown", Vec3(0)); }

    void OnCreate() override;

private:
    static Transform* Mark(Ref<Transform>& mark, const char* name, Vec3 place);
    void ChooseMode(SelectMode mode);
    void ShowExercise(bool show);
    void SwitchInterface(bool on);

    Ref<Transform> _raiseTransform, _raiseTransformZero;
};
ENUM_NAMES(PeriodicTable::SelectMode, Raise, PutOnPlace, ElectroLine)
