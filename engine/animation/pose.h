#pragma once
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/animation/animation_clip.h"
#include "engine/core/component.h"

// The values that clips move on one object and below it. Each round mixes the clips that play and writes what differs:
//   pose.Add(walk, 0.3f, 0.8f); pose.Add(run, 0.1f, 0.2f); pose.EndLayer(); pose.Write();
class Pose {
public:
    // What happens to a value that no clip moves any more: it returns to where it was, or stays.
    enum class Rest { Return, Stay };

    Pose(SceneObject* root, Rest rest) : root_(root), rest_(rest) {}

    void Add(const std::shared_ptr<const AnimationClip>& clip, float time, float weight);
    void EndLayer(float weight = 1);  // lays what was added over the layers before it
    void Write();
    void Forget();  // finds objects anew, after the hierarchy changed

private:
    struct Slot {  // one value, shared by all curves that lead to it
        Ref<Component> component;
        Ref<SceneObject> object;
        FieldPath path;
        int width = 0;
        bool isRotation = false;
        float own[4] = {}, sum[4] = {}, result[4] = {};
        float weight = 0;
        bool known = false;  // `own` was read
        bool moved = false, wasMoved = false;
        const std::string* text = nullptr;
        std::string ownText, writtenText;
    };
    struct Binding {
        std::weak_ptr<const AnimationClip> clip;
        std::vector<int> slots;  // one for each curve, -1 where nothing was found
        bool complete = false;
        int triedInFrame = -1;
    };

    const Binding& Bind(const std::shared_ptr<const AnimationClip>& clip);
    int FindSlot(const AnimationCurve& curve);
    static void Read(Slot& slot);
    static bool Put(Slot& slot, const float* values);
    static bool PutText(Slot& slot, const std::string& text);
    bool WriteSlot(Slot& slot);

    SceneObject* root_;
    Rest rest_;
    std::vector<Slot> slots_;
    std::unordered_map<const AnimationClip*, Binding> bindings_;
};

// Where a clip stands at a time that runs past its length.
float ClipTime(float time, float length, WrapMode wrap);

// Calls `run(event)` for the events between two times, in the order they are passed; forwards the end counts and the
// beginning doesn't, backwards it is the other way round.
void PassEvents(const std::vector<ClipEvent>& events, float from, float to, float length, WrapMode wrap,
                const std::function<void(const ClipEvent&)>& run);
void SendClipEvent(SceneObject* object, const ClipEvent& event);
