/*
 * Charge falls with time and rises with the way the wool has moved since the last frame, in any
 * direction; symbols and animator then show it.
 */
#include "simulations/science/magnets_and_currents/comb.h"

REGISTER_COMPONENT(PenteEstaticaControlador, FIELD(woolMovingPart), FIELD(decreaser), FIELD(increaser), FIELD(symbols), FIELD(myAnimator),
                   OPEN_TO_CONTENT);

void PenteEstaticaControlador::OnEnable() {
    potencial = 0;
    // Otherwise a move made while this was switched off would count as rubbing.
    if (woolMovingPart) lastWoolPos = woolMovingPart->Position();
    if (!myAnimator) myAnimator = Get<Animator>();
}

void PenteEstaticaControlador::OnUpdate() {
    if (!woolMovingPart) return;
    if (potencial > 0) potencial -= FrameTime() * decreaser;
    const Vec3 place = woolMovingPart->Position();
    // The lower limit also catches a loss that went below 0.
    potencial = Clamp(potencial + Distance(place, std::exchange(lastWoolPos, place)) * increaser, 0, 100);
    for (const auto& symbol : symbols) {
        Material* material = symbol ? symbol->OwnMaterial() : nullptr;
        if (!material) continue;
        Color color = material->GetColor();
        color.a = potencial / 100;
        material->SetColor(color);
    }
    if (myAnimator) myAnimator->SetNumber("Potencial", potencial);
}
