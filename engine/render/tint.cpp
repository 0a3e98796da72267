#include "engine/render/tint.h"

REGISTER_COMPONENT(Tint, FIELD(color), OPEN_TO_CONTENT);

void Tint::Apply() {
    auto* renderer = Get<Renderer>();
    if (!renderer || !renderer->SharedMaterial()) return;
    renderer->OwnMaterial()->SetColor(color);
    renderer->SetEnabled(color.a > 0);  // what can't be seen isn't drawn
}
