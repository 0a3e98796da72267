/*
 * Mixes the curves of several clips and writes the outcome to fields, switches and texts; it also
 * works out wrapped clip times and the events passed between two times. Add sums weighted values
 * in slots, EndLayer blends each sum over what earlier layers gave, and Write puts the results on
 * the objects and clears the marks for the next round. A slot's own value, read before its first
 * mix, is the ground for the first layer. Each group of Add calls needs its EndLayer before Write.
 */
#include "engine/animation/pose.h"

#include <algorithm>
#include <cmath>

// ---- finding what a curve moves ----

int Pose::FindSlot(const AnimationCurve& curve) {
    FieldPath path;
    std::string error;
    SceneObject* object = ResolvePath(root_, curve.object);
    if (!object || !FieldPath::Parse(curve.field, path, error)) return -1;
    Component* component = path.info ? object->Get(*path.info) : nullptr;
    if (!component && path.info == &ClassOf<Transform>()) component = object->transform;
    if (path.info && !component) return -1;

    for (size_t i = 0; i < slots_.size(); ++i) {
        const Slot& slot = slots_[i];
        const bool sameField = slot.path.field == path.field && slot.path.channel == path.channel;
        if (slot.object.Get() == object && slot.component.Get() == component && sameField) return int(i);
    }
    Slot slot;
    slot.component = component;
    slot.object = object;
    slot.path = path;
    slot.isRotation = path.field && path.field->type == &TypeOf<Quat>();
    slot.width = slot.isRotation ? 4 : KeyWidth(path);
    slots_.push_back(std::move(slot));
    return int(slots_.size()) - 1;
}

const Pose::Binding& Pose::Bind(const std::shared_ptr<const AnimationClip>& clip) {
    Binding& binding = bindings_[clip.get()];
    // The key is a bare address, which a new clip can get after the old one is gone; the weak
    // pointer tells them apart.
    if (binding.clip.lock() != clip) binding = {clip, std::vector<int>(clip->curves.size(), -1)};
    // While some curve finds nothing, the search is repeated at most once in a frame, as its
    // object may appear later.
    if (binding.complete || binding.triedInFrame == FrameNumber()) return binding;
    binding.triedInFrame = FrameNumber();
    binding.complete = true;
    for (size_t i = 0; i < clip->curves.size(); ++i) {
        if (binding.slots[i] < 0) binding.slots[i] = FindSlot(clip->curves[i]);
        binding.complete = binding.complete && binding.slots[i] >= 0;
    }
    return binding;
}

void Pose::Forget() {
    // Erasing slots shifts the indices that the bindings hold, so these go too. Slots of living
    // objects stay and keep their own value; reading it anew could take an animated value for it.
    bindings_.clear();
    std::erase_if(slots_, [](const Slot& slot) { return !slot.object; });
}

// ---- mixing ----

void Pose::Add(const std::shared_ptr<const AnimationClip>& clip, float time, float weight) {
    if (!clip || !clip->IsLoaded() || weight <= 0) return;
    const Binding& binding = Bind(clip);
    for (size_t i = 0; i < clip->curves.size(); ++i) {
        if (binding.slots[i] < 0) continue;
        const AnimationCurve& curve = clip->curves[i];
        Slot& slot = slots_[binding.slots[i]];
        if (!slot.known) Read(slot);
        if (!curve.width) {
            // Texts can't be mixed: the heaviest wins, and of two equal ones the later.
            if (weight >= slot.weight) slot.text = &curve.TextAt(time);
            slot.weight = std::max(slot.weight, weight);
            continue;
        }
        float values[4];
        curve.ValueAt(time, values);
        if (slot.isRotation && curve.width == 3) {
            const Quat turn = FromEuler({values[0], values[1], values[2]});
            values[0] = turn.x, values[1] = turn.y, values[2] = turn.z, values[3] = turn.w;
        }
        float sign = 1;
        // A quaternion and its negative are the same turn but would cancel out in the sum: (0, 0,
        // 0, 1) and (0, 0, 0, -1) give 0. The sign brings the new value to the side of the sum.
        if (slot.isRotation && slot.weight > 0) {
            float dot = 0;
            for (int part = 0; part < 4; ++part) dot += slot.sum[part] * values[part];
            if (dot < 0) sign = -1;
        }
        for (int part = 0; part < slot.width; ++part) slot.sum[part] += values[part] * weight * sign;
        slot.weight += weight;
    }
}

// Moves straight towards the nearer of `to` and its negative, then scales back to length 1, so the
// turn takes the shorter way.
static void BlendRotation(float* result, const float* to, float share) {
    float dot = 0, length = 0;
    for (int i = 0; i < 4; ++i) dot += result[i] * to[i];
    for (int i = 0; i < 4; ++i) {
        result[i] += ((dot < 0 ? -to[i] : to[i]) - result[i]) * share;
        length += result[i] * result[i];
    }
    length = std::sqrt(length);
    for (int i = 0; i < 4 && length > 1e-6f; ++i) result[i] /= length;
}

void Pose::EndLayer(float layerWeight) {
    for (Slot& slot : slots_) {
        if (slot.weight <= 0) continue;
        // Weights below 1 in all let the value beneath show through: own 2 and a clip value of 10
        // at weight 0.5 give a sum of 5, divided to 10, and with share 0.5 a result of 6. Weights
        // above 1 in all are just averaged.
        const float share = std::min(slot.weight, 1.0f) * layerWeight;
        if (!slot.moved) std::copy_n(slot.own, 4, slot.result);
        for (float& sum : slot.sum) sum /= slot.weight;
        if (slot.isRotation) {
            BlendRotation(slot.result, slot.sum, share);
        } else if (share == 1) {
            std::copy_n(slot.sum, 4, slot.result);
        } else {
            for (int i = 0; i < slot.width; ++i) slot.result[i] += (slot.sum[i] - slot.result[i]) * share;
        }
        std::fill_n(slot.sum, 4, 0.0f);
        slot.weight = 0;
        slot.moved = true;
    }
}

// ---- reading and writing fields ----

void Pose::Read(Slot& slot) {
    slot.known = true;
    const FieldPath& path = slot.path;
    if (!path.field) {
        slot.own[0] = slot.component ? slot.component->IsEnabled() : slot.object->IsActiveSelf();
        return;
    }
    path.field->Reach(slot.component.Get(), false, [&](void* value) {
        const ValueType& type = *path.field->type;
        if (slot.isRotation) {
            const Quat& turn = *static_cast<const Quat*>(value);
            slot.own[0] = turn.x, slot.own[1] = turn.y, slot.own[2] = turn.z, slot.own[3] = turn.w;
        } else if (!slot.width) {
            slot.ownText = slot.writtenText = type.ToText(value);
        } else {
            for (int i = 0; i < slot.width; ++i) slot.own[i] = type.Channel(value, path.channel < 0 ? i : path.channel);
        }
        return 0;
    });
}

// True when the value was another one.
bool Pose::Put(Slot& slot, const float* values) {
    const FieldPath& path = slot.path;
    const ValueType& type = *path.field->type;
    const auto set = [&](void* value) {
        if (slot.isRotation) {
            const Quat turn(values[3], values[0], values[1], values[2]);
            Quat& old = *static_cast<Quat*>(value);
            return std::exchange(old, turn) != turn;
        }
        bool changed = false;
        for (int i = 0; i < slot.width; ++i) {
            const int channel = path.channel < 0 ? i : path.channel;
            const float old = type.Channel(value, channel);
            type.SetChannel(value, channel, values[i]);
            // Reads the channel back, because it may store a rounded value; comparing with
            // `values[i]` could then report a change in every round.
            changed = changed || type.Channel(value, channel) != old;
        }
        return changed;
    };
    if (!path.field->get) return path.field->Reach(slot.component.Get(), true, set);
    // Behind a setter: it is called only when there is something new.
    void* value = type.Make();
    // Starts from the present value, so channels that the curve doesn't move survive the setter.
    path.field->get(slot.component.Get(), value);
    const bool changed = set(value);
    if (changed) path.field->set(slot.component.Get(), value);
    type.Delete(value);
    return changed;
}

bool Pose::PutText(Slot& slot, const std::string& text) {
    if (text == slot.writtenText) return false;
    slot.writtenText = text;
    return slot.path.field->Reach(slot.component.Get(), true, [&](void* value) {
        return slot.path.field->type->FromText(value, text, slot.object);
    });
}

bool Pose::WriteSlot(Slot& slot) {
    if (!slot.object || (slot.path.info && !slot.component)) return false;
    const float* values = slot.moved ? slot.result : slot.own;
    if (!slot.path.field) {
        // Switches are mixed as 1 and 0: on at weight 0.7 and off at 0.3 give 0.7, which is on.
        const bool on = values[0] >= 0.5f;
        if (slot.component)
            slot.component->SetEnabled(on);
        else
            slot.object->SetActive(on);
        return false;
    }
    if (slot.width) return Put(slot, values);
    return PutText(slot, slot.text ? *slot.text : slot.ownText);
}

void Pose::Write() {
    std::vector<Ref<Component>> changed;
    for (size_t i = 0; i < slots_.size(); ++i) {  // a switch may call anything, also what forgets the slots
        Slot& slot = slots_[i];
        // True for one round only, since `wasMoved` is cleared below; after that the field is left
        // alone until a clip moves it again.
        const bool returns = !slot.moved && slot.wasMoved && rest_ == Rest::Return;
        // The value left behind counts as the slot's own from now on, so the next Add has to read
        // it anew.
        if (!slot.moved && slot.wasMoved && rest_ == Rest::Stay) slot.known = false;
        const bool write = slot.moved || returns;
        // Copied beforehand, because `slot` may dangle once WriteSlot has switched something.
        const Ref<Component> component = slot.component;
        const bool isNew = write && WriteSlot(slot);
        if (i >= slots_.size()) break;
        slots_[i].wasMoved = std::exchange(slots_[i].moved, false);
        slots_[i].text = nullptr;
        if (isNew && (changed.empty() || changed.back().Get() != component.Get())) changed.push_back(component);
    }
    // Told after the loop, so that a component doesn't see half of its new values; the reference
    // is tested, as an earlier call may have destroyed it.
    for (const auto& component : changed) {
        if (component) component->OnFieldsChanged();
    }
}

// ---- time and events ----

float ClipTime(float time, float length, WrapMode wrap) {
    if (length <= 0) return 0;
    if (wrap == WrapMode::Once || wrap == WrapMode::Hold) return Clamp(time, 0, length);
    // Rounding down also serves times below 0: -0.25 at length 1 is round -1 and 0.75 within it.
    // PingPong mirrors odd rounds, so 1.25 gives 0.75.
    const float rounds = std::floor(time / length);
    const float within = Clamp(time - rounds * length, 0, length);
    return wrap == WrapMode::PingPong && std::fmod(std::abs(rounds), 2.0f) == 1 ? length - within : within;
}

void PassEvents(const std::vector<ClipEvent>& events, float from, float to, float length, WrapMode wrap,
                const std::function<void(const ClipEvent&)>& run) {
    if (events.empty() || from == to) return;
    std::vector<std::pair<float, ClipEvent>> due;  // a called method may change the list
    const bool repeats = length > 0 && (wrap == WrapMode::Loop || wrap == WrapMode::PingPong);
    const float low = std::min(from, to), high = std::max(from, to);
    // Begins one round early, since an event at the very end of a round falls on the start of the
    // next: going backwards from 2.5 to 2 at length 1, an event at 1 belongs to round 1 and is due
    // at 2.
    const int firstRound = repeats ? int(std::floor(low / length)) - 1 : 0;
    const int lastRound = repeats ? std::min(int(std::floor(high / length)), firstRound + 100) : 0;
    for (int round = firstRound; round <= lastRound; ++round) {
        for (const ClipEvent& event : events) {
            const bool mirrored = wrap == WrapMode::PingPong && round % 2 != 0;
            const float time = round * length + (mirrored ? length - event.time : event.time);
            const bool passed = from < to ? time > from && time <= to : time >= to && time < from;
            if (passed) due.emplace_back(time, event);
        }
    }
    // Mirrored rounds and backward play don't follow the order of the list; events at the same
    // time keep it.
    std::ranges::stable_sort(
        due, [&](const auto& a, const auto& b) { return from < to ? a.first < b.first : a.first > b.first; });
    for (const auto& [time, event] : due) run(event);
}

void SendClipEvent(SceneObject* object, const ClipEvent& event) {
    if (event.value.empty())
        object->CallByName(event.call);
    else
        object->CallByName(event.call, Argument::Literal(event.value, object));
}
