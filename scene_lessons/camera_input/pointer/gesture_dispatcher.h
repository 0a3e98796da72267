#pragma once
#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/callback.h"
#include "engine/physics/collider.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"

// When a press counts as a gesture. A bound that isn't above 0 is not in force.
struct GestureBounds {
    float minTime = 0, maxTime = 0;    // seconds that the press lasted
    float minDelta = 0, maxDelta = 0;  // pixels that the pointer travelled; more on touch
    int maximunDepth = 0;              // things that may lie before the target; below 0: any number
    bool repeat = false;               // may call back more than once in a press
    int targetButton = 0;
    bool continous = false;            // tested while the button is held, not only at its release
    int delay = 0;                     // frames that a continuous one waits first
    bool wheelMove = false;            // hears the wheel instead of a button
};

// Decides whether a gesture that was made calls back, such as the second click of two.
class GestureRelay {
public:
    virtual ~GestureRelay() = default;
    virtual void CheckExecution() = 0;
};

// Turns mouse and fingers into gestures on colliders, or anywhere in the view, and calls those who registered for them.
// One finger presses button 0, two fingers button 1, more button 2; pinching turns the wheel. Fingers that the interface
// has don't count. `Self` is the class that derives from this: each has dispatchers, handlers and blocks of its own.
template <class Self>
class GestureDispatcher : public Component {
public:
    // A gesture that somebody waits for. It ends with the owner of its callback, or with the collider it was made for.
    class ClickEventHandler : public GestureBounds {
    public:
        Callback<> targetFunction;
        Ref<Collider> targetCollider;  // none was given: anywhere in the view
        std::shared_ptr<GestureRelay> relay;
        Ref<Self> instance;
        int index;

        // ---- the press that goes on ----
        float startTime = 0;
        bool clicked = false;
        float totalPath = 0;
        int timesDone = 0;

        ClickEventHandler(Callback<> function, Ref<Collider> collider, Self* dispatcher, const GestureBounds& bounds = {});

        void ClickStart(int button);
        void CursorMove(int button);  // below 0: any
        void ClickEnd(int button);
        void MouseWheel();

        bool ValidEvent();
        bool CheckDelay();
        void CallFunction();
        bool OnMe(int depth, const Collider* collider) const;
        bool OnMe(const std::vector<RayHit>& hits) const;
        bool MyClick(int button) const { return button < 0 || button == targetButton; }
        bool CheckNullFunc() const { return !targetFunction; }
        float DownTime() const { return GameTime() - startTime; }

        void SetDelay(int frames) { delay = frames; }
        void SetMaxDepth(int depth) { maximunDepth = depth; }
        void SetRelay(std::shared_ptr<GestureRelay> newRelay) { relay = std::move(newRelay); }
        std::string ToString() const;

    private:
        bool IsAnywhere() const { return targetCollider == Ref<Collider>(); }  // one that has died is still somewhere

        int lastCycle = -10, delayCycle = 0;
        inline static int instCount = 0;
    };
    using Handler = std::shared_ptr<ClickEventHandler>;

    // ---- gestures: a callback, its collider or none, a button ----
    static Handler ShortClick(Callback<> function, Collider* collider = nullptr, int button = 0);
    static Handler LongClick(Callback<> function, Collider* collider = nullptr, int button = 0);
    static Handler DragStart(Callback<> function, Collider* collider = nullptr, int button = 0);  // any press, at once
    static Handler Drag(Callback<> function, Collider* collider = nullptr, int button = 0);       // each frame
    static Handler DragEnd(Callback<> function, Collider* collider = nullptr, int button = 0);
    static Handler Hold(Callback<> function, Collider* collider = nullptr, int button = 0);       // each frame
    static Handler HoldOnce(Callback<> function, Collider* collider = nullptr, int button = 0);
    static Handler Wheel(Callback<> function, Collider* collider = nullptr);
    static Handler RegisterCustomEvent(Callback<> function, Collider* collider, const GestureBounds& bounds);
    static void AddEvent(const Handler& handler);
    static void RemoveEvent(const Handler& handler);

    // ---- of the dispatcher for the default camera ----
    static Self* Instance();
    static Self* Instance(const Ref<Camera>& camera);
    static void SetDefaultCamera(Camera* camera);
    static void BlockInput() { Instance()->BlockCycle(); }  // for this frame and the next
    static void ForceUnblock() { Instance()->blocked = 0; }
    static std::vector<RayHit> GetHits() { return Instance()->_GetHits(); }  // under the cursor, nearest first
    static Vec2 DeltaPos() { return Instance()->deltaPosition; }             // since the last frame
    static Vec2 LastPos() { return Instance()->lastCursorPosition; }
    static float MouseWheel() { return Instance()->wheelMove; }              // with pinching

    // ---- one dispatcher ----
    static constexpr int mouseButtons = 3;
    static constexpr float touchToleranceInScreenPerc = 0.1f;  // of the screen's smaller side: a click on touch travels less
    static constexpr float spreadMod = 0.02f;                  // wheel for each pixel that fingers spread

    Ref<Camera> targetCamera;
    float maxDistance = 10000;
    float shortClick = 0.5f, longClick = 2;
    float minDrag = 6;
    Vec2 lastCursorPosition{0}, deltaPosition{0};
    float wheelMove = 0;
    int nTouches = 0;
    bool isOnTouch = false;

    void _AddEvent(const Handler& handler);
    void _RemoveEvent(const Handler& handler);
    void Register(const Handler& handler, bool constantEvent);  // constant ones are moved only, never started
    void BlockCycle() { blocked = 2; }
    bool TickBlock() { return blocked > 0 && blocked--; }
    std::vector<RayHit> _GetHits() const;
    bool OverGui() const;  // the mouse
    bool ValidPosition(Vec2 position) const;
    float PathTolerance() const;
    float Travel() const;  // pixels in this frame
    // A finger that comes after others or stays behind them is part of their gesture: it clicks nothing by itself.
    bool MayClick(int button) const { return !isOnTouch || button == std::min(mostTouches, mouseButtons) - 1; }

    void OnUpdate() override;

private:
    struct Buttons {
        bool down[mouseButtons] = {}, again[mouseButtons] = {};  // again: released and pressed since the last frame
    };

    void TakeChanges();
    void CheckCycle();
    std::vector<Touch> FreeTouches();
    Buttons ReadMouse();
    Buttons ReadTouches(const std::vector<Touch>& touches);
    void MoveCursor();
    void ProcessButton(int button, const Buttons& buttons);
    void ProcessWheel();
    void Process(void (ClickEventHandler::*step)(int), int button);

    std::vector<Handler> mouseEvents, constantEvents, toAdd, toRemove;
    std::vector<std::pair<int64_t, bool>> knownTouches;  // and whether the interface has them
    Vec2 cursor{0};
    bool mouseDown[mouseButtons] = {};
    float lastSpread = 0;
    int blocked = 0, mostTouches = 0;
    bool mouseOut = true, iterating = false;
    bool resetPos = false;       // the cursor comes to its next place without motion

    inline static std::vector<Ref<Self>> _instances;
    inline static Ref<Camera> defaultCamera;
};
