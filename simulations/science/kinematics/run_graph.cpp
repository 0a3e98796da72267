/*
 * Turns the drawer's curve into a page with numbered scales. PontosDaFuncao stores the curve in
 * the function's own coordinates, and each late update refits both scales, so a changed scale
 * needs a redraw but no new curve. Place is the one way from those coordinates to the page, and
 * curve, goal and point all go through it. It divides by `end`, which must therefore not be 0.
 */
#include "simulations/science/kinematics/run_graph.h"

#include <algorithm>
#include <cmath>

#include "foundation/text/language_manager.h"
#include "simulations/math/function_graph/rounding.h"

REGISTER_COMPONENT(RunGraph, BASE(CustomGraphic), FIELD(drawer), FIELD(timeScale), FIELD(end), FIELD(goal), FIELD(number), FIELD(point), FIELD(gridColor), FIELD(axisColor),
                   FIELD(areaOpacity), METHOD(PontosDaFuncao), ORDER(95), OPEN_TO_CONTENT);

static constexpr float kRoomLeft = 46, kRoomBelow = 24, kRoomAbove = 22, kRoomRight = 14;  // room for the numbers
static constexpr float kLineWidth = 3.5f;

// ---- the scales ----

// Steps that are easy to read, at any size.
static float RoundStep(float step) {
    // The step must be above 0 for the logarithm. For 1.4 the power is 1, and the first factor
    // that reaches it gives 2; for 7 no factor does, and the result is 10.
    const float power = std::pow(10.0f, std::floor(std::log10(step)));
    for (float factor : {1.0f, 2.0f, 3.0f, 5.0f}) {
        // The tolerance keeps a step that rounding left a little too large, such as 2.001, from
        // jumping on to 3.
        if (factor * power >= step * 0.999f) return factor * power;
    }
    return 10 * power;
}

// From -2 to 7.3 with 5 lines the raw step is 1.86, so the step is 2 and the scale goes from -2 to
// 8. A range below 1 counts as 1, which keeps the step above 0.
RunGraph::Scale RunGraph::Scale::Around(float low, float high, int lines) {
    const float step = RoundStep(std::max(high - low, 1.0f) / float(lines));
    const float first = std::floor(low / step + 0.001f) * step, last = std::ceil(high / step - 0.001f) * step;
    // An extra step where both ends meet, or Share would divide by 0.
    return {first, last > first ? last : first + step, step};
}

void RunGraph::FitScales() {
    if (!drawer) return;
    seconds_ = timeScale ? timeScale->Calcular(end).number : end;
    // Both limits begin at 0, so the axis is on the page even when all values lie on one side of
    // it.
    float low = 0, high = 0;
    for (int i = 0; i <= 64; ++i) {
        const PontoFuncao sample = drawer->CalcularPonto(end * float(i) / 64);
        if (sample.valido) low = std::min(low, sample.valorY), high = std::max(high, sample.valorY);
    }
    auto goalNow = GoalCurve();
    for (Vec2 each : goalNow) low = std::min(low, each.y), high = std::max(high, each.y);
    // A curve that is 0 throughout gets a scale from 0 to 1.
    if (low == high) high = 1;
    const float height = Page().Size().y;
    const Scale time = Scale::Around(0, seconds_ > 0 ? seconds_ : 10, 6), value = Scale::Around(low, high, height > 130 ? 5 : height > 70 ? 3 : 2);
    // The numbers are placed by the box, so a new size calls for placing them again even with the
    // same scales.
    const bool isSame = time == time_ && value == value_ && numberedFor_ == Box().LocalRect();
    if (isSame && goalNow == goal_) return;
    time_ = time;
    value_ = value;
    goal_ = std::move(goalNow);
    // A new goal alone needs a redraw, but leaves the numbers as they are.
    if (!isSame) PutNumbers();
    MarkDirty();
}

// Asks the goal by seconds but stores arguments, so that Place can treat its points like those of
// the curve. With a run of 10 seconds and `end` at 5, the middle sample is asked at 5 s and stored
// at 2.5. Samples without a value are left out.
std::vector<Vec2> RunGraph::GoalCurve() const {
    std::vector<Vec2> curve;
    float y = 0;
    for (int i = 0; goal && goal->object->IsActive() && i <= 64; ++i) {
        const float share = float(i) / 64;
        if (goal->PegarValor(share * seconds_, y)) curve.emplace_back(share * end, y);
    }
    return curve;
}

Rect RunGraph::Page() const {
    const Rect all = Box().LocalRect();
    // A box of 300 by 200 leaves a page of 240 by 154.
    return {all.min + Vec2(kRoomLeft, kRoomBelow), all.max - Vec2(kRoomRight, kRoomAbove)};
}

Vec2 RunGraph::Place(Vec2 ofFunction) const {
    const Rect page = Page();
    return page.min + page.Size() * Vec2(time_.Share(ofFunction.x * seconds_ / end), value_.Share(ofFunction.y));
}

// ---- the numbers ----

static std::string Number(float value) {
    std::string text = FormatNumber(RoundTo(value, 2));
    std::ranges::replace(text, '.', LanguageManager::GetCultureInfo().decimalPoint);
    return text;
}

// The labels are used again in order, first for the values, then for the times. Those left over
// are only hidden, so that a scale with more lines can take them back.
void RunGraph::PutNumbers() {
    numberedFor_ = Box().LocalRect();
    const Rect page = Page();
    size_t index = 0;
    for (int i = 0; i < value_.Lines(); ++i) {
        PutNumber(index++, Number(value_.Line(i)), {page.min.x - 8, page.min.y + page.Size().y * value_.Share(value_.Line(i))}, TextAlign::Right);
    }
    for (int i = 0; i < time_.Lines(); ++i) {
        const std::string unit = i + 1 < time_.Lines() ? "" : " s";
        PutNumber(index++, Number(time_.Line(i)) + unit, {page.min.x + page.Size().x * time_.Share(time_.Line(i)), page.min.y - 12}, TextAlign::Center);
    }
    for (; index < numbers_.size(); ++index) numbers_[index]->object->SetActive(false);
}

void RunGraph::PutNumber(size_t index, const std::string& text, Vec2 place, TextAlign align) {
    if (!number) return;
    // `index` may be at most the count of labels; PutNumbers keeps to this by counting up from 0.
    if (index == numbers_.size()) numbers_.push_back(CopyWith(number.Get(), object));
    Label& label = *numbers_[index];
    label.object->SetActive(true);
    label.SetText(text);
    label.SetAlign(align);
    label.Box().SetPivot({align == TextAlign::Right ? 1.0f : 0.5f, 0.5f});
    label.transform->SetLocalPosition(Vec3(place, 0));
}

// ---- the curve ----

void RunGraph::PontosDaFuncao(const CurveDrawing& drawing) {
    curves_.clear();
    if (!drawer || !drawer->plano) return;
    for (const Polyline& line : drawing) {
        auto& curve = curves_.emplace_back();
        for (Vec3 inWorld : line) curve.emplace_back(drawer->plano->PlanoPonto(inWorld));
    }
    MarkDirty();
}

void RunGraph::OnLateUpdate() {
    FitScales();
    if (!point) return;
    // The last point of the last line is where the runner is now.
    const bool isSeen = !curves_.empty() && !curves_.back().empty() && seconds_ > 0;
    point->object->SetActive(isSeen);
    if (isSeen) point->SetLocalPosition(Vec3(Place(curves_.back().back()), 0));
}

static void AddLine(CustomMesh& mesh, Vec2 from, Vec2 to, float width, Color color) { mesh.AddRibbon(std::array{from, to}, width, color); }

void RunGraph::Build(CustomMesh& mesh) {
    AddGrid(mesh);
    std::vector<Vec2> goalLine;
    for (Vec2 each : goal_) goalLine.push_back(Place(each));
    // Three times as wide as the curve, so the goal shows on both sides of a curve that follows
    // it.
    mesh.AddRibbon(goalLine, kLineWidth * 3, axisColor.WithAlpha(0.5f));
    for (const auto& curve : curves_) {
        // Without a duration, Place would put all points on the left edge.
        if (seconds_ > 0) AddCurve(mesh, curve);
    }
    const Rect page = Page();
    const float axis = Place({0, 0}).y;
    AddLine(mesh, {page.min.x, axis}, {page.max.x, axis}, 2, axisColor);
    AddLine(mesh, page.min, {page.min.x, page.max.y}, 2, axisColor);
}

void RunGraph::AddGrid(CustomMesh& mesh) const {
    const Rect page = Page();
    for (int i = 0; i < value_.Lines(); ++i) {
        const float y = page.min.y + page.Size().y * value_.Share(value_.Line(i));
        AddLine(mesh, {page.min.x, y}, {page.max.x, y}, 1, gridColor);
    }
    for (int i = 0; i < time_.Lines(); ++i) {
        const float x = page.min.x + page.Size().x * time_.Share(time_.Line(i));
        AddLine(mesh, {x, page.min.y}, {x, page.max.y}, 1, gridColor);
    }
}

void RunGraph::AddCurve(CustomMesh& mesh, const std::vector<Vec2>& curve) const {
    std::vector<Vec2> line;
    for (Vec2 each : curve) line.push_back(Place(each));
    const float axis = Place({0, 0}).y;
    const Color area = GetColor().WithAlpha(areaOpacity);
    // Two triangles fill the piece between neighbouring points and the axis: with the axis at 0,
    // (10, 30) and (20, 50) give (10, 0), (10, 30), (20, 50) and (10, 0), (20, 50), (20, 0).
    for (size_t i = 1; areaOpacity > 0 && i < line.size(); ++i) {
        const Vec2 a = line[i - 1], b = line[i];
        mesh.AddTriangle({a.x, axis}, a, b, area);
        mesh.AddTriangle({a.x, axis}, b, {b.x, axis}, area);
    }
    mesh.AddRibbon(line, kLineWidth, GetColor());
}
