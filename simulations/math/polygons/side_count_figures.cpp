/*
 * Writes the numbers that belong to the figure on show into labels, anew only when its number of
 * corners changes or the component is enabled again.
 */
#include "simulations/math/polygons/side_count_figures.h"

#include <cmath>

#include "engine/core/text.h"
#include "foundation/text/language_manager.h"

REGISTER_COMPONENT(SideCountFigures, FIELD(cornerCount), FIELD(diagonalCount), FIELD(eachAngle), FIELD(circleShare));

float SideCountFigures::CircleShareOf(int corners) {
    const float n = float(corners);
    // Four corners give 100 * 4 * 1 / 6.283, about 63.7 percent.
    return 100 * n * std::sin(2 * kPi / n) / (2 * kPi);
}

void SideCountFigures::OnUpdate() {
    const auto* figures = Get<PolygonSideCountController>();
    const int n = figures ? figures->activePoly : 0;
    if (n < 3 || std::exchange(shown, n) == n) return;
    const Culture& culture = LanguageManager::GetCultureInfo();
    const float angle = AngleOf(n);
    if (cornerCount) cornerCount->SetText(Concat(n));
    if (diagonalCount) diagonalCount->SetText(Concat(n * (n - 3) / 2));
    // A whole angle goes without a decimal: 90 for 4 corners, but 128.6 for 7.
    if (eachAngle) eachAngle->SetText(culture.Format(angle, angle == std::round(angle) ? 0 : 1) + "°");
    if (circleShare) circleShare->SetText(culture.Format(CircleShareOf(n), 1) + " %");
}
