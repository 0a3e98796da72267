/*
 * Turns the action names of the polygon lesson into calls on the figures of the scene.
 * ExecuteUniqueAction hands a name to four handlers, each of which checks how it begins and looks
 * for words in the rest, so a name that fits none has no effect. Figures are reached through With,
 * which skips those that aren't there. Selecting a step hides the label, and SetText brings it
 * back.
 */
#include "simulations/math/polygons/manager.h"

#include <algorithm>

#include "engine/core/text.h"
#include "foundation/text/language_manager.h"
#include "simulations/math/polygons/circles.h"
#include "simulations/math/polygons/convexity.h"
#include "simulations/math/polygons/regular_polygon.h"

REGISTER_COMPONENT(PoligonosUniqueManager, BASE(UniqueLessonManager), FIELD(quadrado), FIELD(hexagonoRegular),
                   FIELD(nomeLados), FIELD(diagonais), FIELD(areaCirculo), FIELD(defRegulares), FIELD(classPoligonos),
                   FIELD(lados), FIELD(angulos), FIELD(trapezio), FIELD(paralelogramo), FIELD(trianguloEquilatero),
                   FIELD(labelMaker), FIELD(text), METHOD(Initialize), METHOD(ExecuteUniqueAction));

// Does something with a part of the scene, where it is there.
template <class T, class Action>
static void With(SceneObject* holder, Action action) {
    // A missing object and an object without the component are treated alike: the action isn't
    // run. Scenes may therefore leave fields empty.
    if (T* part = holder ? holder->Get<T>() : nullptr) action(*part);
}

static bool Has(const std::string& name, std::string_view word) {
    return name.find(word) != std::string::npos;
}

// ---- steps and the label ----

void PoligonosUniqueManager::Initialize() {
    SetupStep("defPoligonos");
    const auto hideAngles = [](PolygonRegular& figure) {
        figure.ToggleAngleExt();
        figure.ToggleAngleInt();
    };
    With<PolygonRegular>(quadrado, hideAngles);
    With<PolygonRegular>(hexagonoRegular, hideAngles);
    With<PolygonRegular>(hexagonoRegular, [](PolygonRegular& figure) { figure.ToggleDiagonal(); });
}

void PoligonosUniqueManager::StepWasSelected(const std::string& stepID) {
    // A label belongs to the step where it was set, so it goes before the next step is set up.
    if (labelMaker) labelMaker->SetActive(false);
    SetupStep(stepID);
}

void PoligonosUniqueManager::SetText(const std::string& label) {
    // Selecting a step has hidden the label, so setting its text has to show it again.
    if (labelMaker && !labelMaker->IsActive()) labelMaker->SetActive(true);
    if (text) text->SetText(label);
}

void PoligonosUniqueManager::ShowTerm(const std::string& term) {
    SetText(LanguageManager::GetMessage("GeometriaTerms", term, "Translation"));
}

// ---- actions ----

void PoligonosUniqueManager::ExecuteUniqueAction(const std::string& name) {
    // All four get the name, without stopping at a match. Their prefixes keep them apart, so a new
    // action needs a beginning that no other handler takes.
    ChangeSideCounts(name);
    ChangeFigures(name);
    ToggleRegularParts(name);
    TakeShape(name);
}

void PoligonosUniqueManager::ChangeSideCounts(const std::string& name) {
    using Counts = PolygonSideCountController;
    constexpr std::string_view kSet = "SetDiagonalsSideCount";
    if (name.starts_with(kSet)) {
        // What remains after the prefix is the count: "SetDiagonalsSideCount7" gives 7. Without a
        // readable number both figures are asked for 0 sides.
        const auto sides = ParseInt(ReplaceAll(name, kSet, ""));
        for (SceneObject* figures : {diagonais.Get(), nomeLados.Get()}) {
            With<Counts>(figures, [&](Counts& counts) { counts.ShowPolygonWithSides(sides.value_or(0)); });
        }
    }
    // Takes one step up or down by the word in the name. "DiagonalsIncrease" moves both the
    // diagonals and the side names, so the two keep in step, while "RegularPolygonIncrease" moves
    // the regular figures alone.
    const auto step = [&](SceneObject* figures) {
        With<Counts>(figures, [&](Counts& counts) {
            if (Has(name, "Increase")) {
                counts.IncreaseSideCount();
            } else if (Has(name, "Decrease")) {
                counts.DecreaseSideCount();
            }
        });
    };
    if (name.starts_with("RegularPolygon")) step(defRegulares);
    // Names with "SetDiagonals" end here too, since the prefix is compared from the first letter;
    // a set count isn't stepped as well.
    if (!name.starts_with("Diagonals")) return;
    step(diagonais);
    step(nomeLados);
}

void PoligonosUniqueManager::ChangeFigures(const std::string& name) {
    if (name.starts_with("CircleAreaDetail")) {
        // The digits 1 to 3 become levels 0 to 2, the lowest digit found winning:
        // "CircleAreaDetail2" asks for level 1. With none of them the level is -1 and nothing
        // changes.
        const int level = Has(name, "1") ? 0 : Has(name, "2") ? 1 : Has(name, "3") ? 2 : -1;
        if (level >= 0) {
            With<PolygonCircleArea>(areaCirculo, [&](PolygonCircleArea& area) { area.ShowLevelOfDetail(level); });
        }
    }
    if (!name.starts_with("PolygonClassification")) return;
    With<PolygonClassificaiton>(classPoligonos, [&](PolygonClassificaiton& figures) {
        // Has to come before "Convex": "NonConvex" contains that word too and would otherwise show
        // the convex figures.
        if (Has(name, "NonC")) {
            figures.ShowNonConvex();
        } else if (Has(name, "Convex")) {
            figures.ShowConvex();
        } else if (Has(name, "Star")) {
            figures.ShowStar();
        }
    });
}

void PoligonosUniqueManager::ToggleRegularParts(const std::string& name) {
    // Pairs a word with the method it calls, so another part takes one more row. The first word
    // found in the name decides, and the search ends there.
    static const std::pair<const char*, void (PolygonRegular::*)()> kParts[] = {
        {"Diagonal", &PolygonRegular::ToggleDiagonal},
        {"CircInt", &PolygonRegular::ToggleCircInt},
        {"CircExt", &PolygonRegular::ToggleCircExt},
        {"AngleInt", &PolygonRegular::ToggleAngleInt},
        {"AngleExt", &PolygonRegular::ToggleAngleExt}};
    if (!name.starts_with("RegToggle") || !defRegulares) return;
    for (const auto& [word, toggle] : kParts) {
        if (!Has(name, word)) continue;
        // Hidden figures are toggled as well, so that they agree with the visible one when the
        // side count changes.
        for (PolygonRegular* figure : defRegulares->GetAllBelowWithInactive<PolygonRegular>()) (figure->*toggle)();
        return;
    }
}

// ---- preset shapes ----

namespace {
// The figure is named by a pointer to a field, not by the object itself, so that one shared table
// can serve whichever manager uses it.
struct Preset {
    const char *start, *word;
    Ref<SceneObject> PoligonosUniqueManager::*figure;
    std::vector<Vec2> corners;
};
}  // namespace

void PoligonosUniqueManager::TakeShape(const std::string& name) {
    using M = PoligonosUniqueManager;
    // The beginning picks the figure and the word picks its shape; both are needed, as "Isosceles"
    // occurs for triangles and trapezia. Corners are listed in the order of the figure's vertexes.
    // In the last row the sides are 1 long: from (0.5, 0) to (0, 0.866) it is the root of 0.25 +
    // 0.75.
    static const std::vector<Preset> kPresets{
        {"TriangleSide", "Equilatero", &M::lados, {{0.28f, -0.2f}, {-0.6f, -0.2f}, {-0.15f, 0.535f}}},
        {"TriangleSide", "Isosceles", &M::lados, {{0.45f, -0.2f}, {-0.8f, -0.2f}, {-0.15f, 0.13f}}},
        {"TriangleSide", "Escaleno", &M::lados, {{0.2f, -0.25f}, {-0.2f, -0.25f}, {0.1f, 0.45f}}},
        {"TriangleAngle", "Retangulo", &M::angulos, {{0.28f, -0.2f}, {-0.6f, -0.2f}, {0.28f, 0.335f}}},
        {"TriangleAngle", "Acutangulo", &M::angulos, {{0.28f, -0.2f}, {-0.6f, -0.2f}, {-0.15f, 0.535f}}},
        {"TriangleAngle", "Obtusangulo", &M::angulos, {{0.28f, -0.2f}, {-0.6f, -0.2f}, {-0.15f, 0.2f}}},
        {"QuadTrapezio", "Escaleno", &M::trapezio, {{0.34f, 0.35f}, {0.6f, -0.25f}, {-0.4f, -0.25f}, {-0.2f, 0.35f}}},
        {"QuadTrapezio", "Retangulo", &M::trapezio, {{0.34f, 0.35f}, {0.6f, -0.25f}, {-0.3f, -0.25f}, {-0.3f, 0.35f}}},
        {"QuadTrapezio", "Isosceles", &M::trapezio, {{0.4f, 0.35f}, {0.6f, -0.25f}, {-0.4f, -0.25f}, {-0.2f, 0.35f}}},
        {"QuadParalel", "Retangulo", &M::paralelogramo, {{0.4f, 0.3f}, {0.4f, -0.2f}, {-0.3f, -0.2f}, {-0.3f, 0.3f}}},
        {"QuadParalel", "Losangos", &M::paralelogramo, {{0.05f, 0.5f}, {0.4f, 0.05f}, {0.05f, -0.4f}, {-0.3f, 0.05f}}},
        {"QuadParalel", "Quadrados", &M::paralelogramo, {{0.3f, 0.3f}, {0.3f, -0.2f}, {-0.2f, -0.2f}, {-0.2f, 0.3f}}},
        {"triangleSetEquilateral", "", &M::trianguloEquilatero, {{0.5f, 0}, {-0.5f, 0}, {0, 0.866f}}},
    };
    // Takes the first row that fits, with upper and lower case told apart.
    const auto preset = std::ranges::find_if(
        kPresets, [&](const Preset& each) { return name.starts_with(each.start) && Has(name, each.word); });
    if (preset == kPresets.end()) return;
    With<MathPolygonDrawer>(this->*preset->figure, [&](MathPolygonDrawer& figure) {
        // Stops at the shorter list, so a figure with more or fewer corners than the preset is
        // never indexed past its end.
        for (size_t i = 0; i < std::min(figure.vertexes.size(), preset->corners.size()); ++i) {
            // Places are in the world, at z = 0, whatever the figure's parent. The figure isn't
            // told: it notices the moved corners in its own OnLateUpdate.
            if (figure.vertexes[i]) figure.vertexes[i]->transform->SetPosition(Vec3(preset->corners[i], 0));
        }
    });
}
