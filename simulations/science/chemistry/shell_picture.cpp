/*
 * Keeps the state of an atom and builds its mesh of rings, electrons and nucleus from it. Show
 * only stores and marks the graphic dirty; Build does the drawing.
 */
#include "simulations/science/chemistry/shell_picture.h"

#include <cmath>

REGISTER_COMPONENT(ShellPicture, BASE(CustomGraphic), FIELD(ringColor), FIELD(electronColor), FIELD(fullColor), FIELD(nucleus), OPEN_TO_CONTENT);

void ShellPicture::Show(std::vector<int> electrons, int rings, bool complete) {
    if (electrons == shells && rings == ringCount && complete == isComplete) return;
    shells = std::move(electrons);
    ringCount = rings;
    isComplete = complete;
    MarkDirty();
}

// A share of a full turn, clockwise from the top: 0.25 gives (1, 0), the right.
static Vec2 Around(float share) { return {std::sin(share * 2 * kPi), std::cos(share * 2 * kPi)}; }

void ShellPicture::Build(CustomMesh& mesh) {
    const Rect area = Box().LocalRect();
    const Vec2 center = area.Center();
    const float size = std::min(area.Size().x, area.Size().y), inner = size * nucleus, dot = size * 0.016f;
    // The outermost of three or more rings leaves just a dot's radius to the edge; a single ring
    // lies a third of the way out.
    const float step = (size / 2 - dot - inner) / float(std::max(ringCount, 3));  // small atoms are small
    for (int ring = 0; ring < ringCount; ++ring) {
        const float radius = inner + step * float(ring + 1);
        std::vector<Vec2> line;
        // Point 72 repeats point 0 and closes the ring.
        for (int i = 0; i <= 72; ++i) line.push_back(center + Around(float(i) / 72) * radius);
        mesh.AddRibbon(line, size * 0.004f, ringColor);
        const int electrons = ring < int(shells.size()) ? shells[ring] : 0;
        for (int i = 0; i < electrons; ++i) {
            mesh.AddDisc(center + Around(float(i) / float(electrons)) * radius, dot, isComplete ? fullColor : electronColor);
        }
    }
    mesh.AddDisc(center, inner, GetColor());
}
