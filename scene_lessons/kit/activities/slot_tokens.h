#pragma once
#include <string>
#include <vector>

#include "scene_lessons/basics/color_fade.h"
#include "scene_lessons/basics/delayed_message.h"
#include "scene_lessons/camera_input/object_views/selectable_object.h"
#include "scene_lessons/camera_input/pointer/drag_along_plane.h"
#include "scene_lessons/camera_input/pointer/mover.h"

class SlotDock;
class SlotTokenManager;

// A thing that belongs into the slot named by its target. It is dragged there, or clicked before the slot is.
class SlotToken : public Component {
public:
    std::string target;
    Ref<Camera> cameraOn;                 // none: the main camera
    Ref<DragObjectAlongPlane> dragPlane;  // none: the one beside it
    Ref<Transform> startPosition;         // its home; none: where it stands
    float maxDistance = 100000;           // from the camera to a slot
    Ref<Mover> mover;                     // none: the one beside it
    Ref<ColorFade> wrongAnswer, highlight;  // the highlight ends in the token's usual colour
    Ref<SlotTokenManager> manager;
    Ref<Renderer> render;  // none: the one beside it

    bool finished = false;  // in a slot, or on its way there
    bool initizalided = false;

    void SetStartPosition();
    Transform* GetHit(Vec2 pos);  // the slot there that takes it
    void GoToTarget(Transform* to, bool rotate = false);
    void GotWrong(bool play = true);  // goes home; else it is there at once, which costs no try
    bool CheckAnswer(const std::string& answer) const { return answer == target; }
    bool IsTarget(const Transform* suspect) const { return suspect && suspect->object->Name() == target; }
    void MoveTo(Vec3 endPos, Vec3 endScale);
    void MoveTo(Vec3 endPos, Vec3 endScale, Quat endRotation, bool useRotation);
    void SetLayerRecursively(SceneObject* obj, int newLayer) { obj->SetLayerBelow(newLayer); }
    void Reset() { GotWrong(false); }

    void ShowSelected(Color color);
    void ShowUnselected();

    void WasClicked();
    void WasDragged();
    void DragEnd(Vec2 pos);
    void SingleClick();
    void ColorFadeEnd();

    void OnStart() override;
    void OnEnable() override;
    void OnDestroy() override;

private:
    Transform* Marker(Ref<SceneObject>& marker, const char* prefix);
    void GoHomeAtOnce();

    Ref<SceneObject> tripStart, tripEnd;
    Color usualColor;  // of a token without a highlight
};

// A place for one token.
class SlotDock : public Component {
public:
    Ref<SlotTokenManager> manager;
    int index = 0;  // in the sequence
    Ref<SelectableObject> selectable;
    Ref<Renderer> targetRenderer;  // none: the one beside it
    Color deactivatedColor{0.5f, 0.5f, 0.5f, 1};
    Color activatedColor;

    bool finished = false;  // a token has arrived
    Ref<SlotToken> currAnswer;

    void Activate() { SetOpen(true); }
    void Deactivate() { SetOpen(false); }
    bool SetAnswer(SlotToken* st);  // false when it doesn't take it
    bool CheckAnswer() const { return currAnswer && currAnswer->CheckAnswer(object->Name()); }
    bool HasAnswer() const { return bool(currAnswer); }
    void RemoveAnswer();
    void Finish() { finished = true; }
    SelectableObject* Selectable() const { return selectable; }

    void SingleClick();

    void OnStart() override;
    void OnEnable() override { RemoveAnswer(); }

private:
    void SetOpen(bool open);
};

// The rules of one table with tokens and slots.
class SlotTokenManager : public Component {
public:
    Ref<SlotToken> selected;  // by a click; waits for a slot
    Color selectColor;
    bool sequential = false;  // the slots open one after the other
    float seqDelayTime = 1;   // seconds before the next one
    int currSeq = -1;
    bool preparingNext = false;
    std::vector<Ref<SlotDock>> docks;  // by index, with empty places
    std::vector<Ref<SlotToken>> tokens;
    bool shuffle = true;                // the tokens' homes, whenever it is switched on
    bool waitForConfirmation = false;   // each slot takes any token until the answers are checked
    Ref<ColorFade> confirmOk, confirmWrong;
    Ref<Transform> review;  // shown when the tries are used up
    int tries = 1;
    Event<> onSolved;       // every slot has its token

    void RegisterDock(SlotDock* sd) { AddDock(sd, sd->index); }
    void RegisterToken(SlotToken* st) { tokens.push_back(st); }
    void AddDock(SlotDock* sd, int index);
    void ShuffleTokens();
    void Initialize();
    void PrepareNext();
    void NextSlot();
    void SetDock(int index);
    void ClickToken(SlotToken* token);
    void SelectToken(SlotToken* token);
    void UnselectToken();
    void SelectAnswer(SlotDock* slot);
    void CheckAnswers();
    void WrongAnswer();
    void TokenPlaced();

    void OnEnable() override;
    void OnUpdate() override;

private:
    bool IsSolved() const;

    bool toShuffle = false;
    Ref<DelayedMessage> nextSlot;
};
