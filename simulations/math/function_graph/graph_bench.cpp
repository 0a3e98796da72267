/*
 * Measures the time of a frame in which the curve of number / x + x has to be drawn again, with
 * its break at x = 0.
 */
#include <benchmark/benchmark.h>

#include "engine/testing/stage.h"
#include "simulations/math/function_graph/curve_drawer.h"

// A learner drags a number of a curve with a break: it is drawn anew in each frame.
static void DragACurveWithABreak(benchmark::State& state) {
    Stage stage;
    const auto* graph = stage.Load(
        "<object><object name='Plane'><Fnc_Plano addZoomListener='false'/></object><object name='Curve'>"
        "<Fnc_FPolinomio><termos><item coeficiente='1' expoente='-1'/><item coeficiente='1' expoente='1'/></termos></Fnc_FPolinomio>"
        "<Fnc_DesenhadorDeFuncao plano='../Plane' materialLinha='materials/gold' alcance='50'/></object></object>");
    // These frames run before the timing, so starting the scene is not measured.
    stage.Frame(5);
    auto* drawer = graph->GetBelow<Fnc_DesenhadorDeFuncao>();
    float number = 1;
    for (auto _ : state) {
        // Climbs from 1 to about 9 in steps of 0.01 and starts over, so the coefficient differs in
        // each iteration.
        number = number > 9 ? 1 : number + 0.01f;
        drawer->funcaoAlvo->MudarParametro(number, "0:coeficiente");
        stage.Frame();
    }
    state.counters["target"] = 1;
}
BENCHMARK(DragACurveWithABreak)->Unit(benchmark::kMillisecond);
