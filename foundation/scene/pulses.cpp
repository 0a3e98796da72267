/*
 * Makes opacity or size swing evenly between a lowest share and the full value. Enabling a
 * component starts its Pulse, and each update multiplies the stored full value by Factor, never
 * the current one, so the changes do not add up.
 */
#include "foundation/scene/pulses.h"

#include <cmath>

#include "engine/core/component.h"

// The beat's fields belong to each component for whoever writes scenes.
template <class Self>
static void RegisterPulse(ClassInfo& info) {
    const auto add = [&info]<class T>(std::string_view name, T Pulse::*member) {
        // The field's offset within Pulse is added to that of the pulse within the component, so
        // it can be set as if it were the component's own.
        info.AddField({name, &TypeOf<T>(), registration::OffsetOf<Self>(&Self::pulse) + registration::OffsetOf<Pulse>(member)});
    };
    add("percent", &Pulse::percent);
    add("reverse", &Pulse::reverse);
    add("totalTime", &Pulse::totalTime);
}
REGISTER_COMPONENT(PulsateAlpha, FIELD(start), &RegisterPulse<PulsateAlpha>, OPEN_TO_CONTENT);
REGISTER_COMPONENT(PulsateScale, FIELD(start), &RegisterPulse<PulsateScale>, OPEN_TO_CONTENT);

// A start that lies totalTime ahead puts the beat at its peak right now.
void Pulse::Begin() { startTime_ = TheClock().time + (reverse ? totalTime : 0); }

float Pulse::Factor() const {
    if (totalTime <= 0) return 1;
    const double passed = TheClock().time - startTime_, beat = 2.0 * totalTime;
    // Rounding down also handles a start in the future: -1 s in a beat of 2 s becomes 1.
    const double into = passed - std::floor(passed / beat) * beat;
    // With percent 0.5 and totalTime 1, half a second in gives 0.75.
    return percent + (1 - percent) * float(1 - std::abs(into / totalTime - 1));
}

void PulsateAlpha::OnStart() {
    renderer = Get<Renderer>();
    if (!renderer || !renderer->OwnMaterial()) return Destroy();
    if (start == 0) start = renderer->OwnMaterial()->GetColor().a;
}

void PulsateAlpha::OnUpdate() {
    Material* material = renderer ? renderer->OwnMaterial() : nullptr;
    if (material) material->SetColor(material->GetColor().WithAlpha(start * pulse.Factor()));
}

void PulsateScale::OnStart() {
    if (start == Vec3(0)) start = transform->LocalScale();
}

void PulsateScale::OnUpdate() { transform->SetLocalScale(start * pulse.Factor()); }
