/*
 * Measures what the interface costs when nothing changes, when the pointer moves, when one label
 * changes, when rows are made and when a list scrolls. Each benchmark builds its scene first, so
 * that the loop over the state times just the work in question. The "target" counters are printed
 * beside the measured times; nothing here compares the two.
 */
#include <benchmark/benchmark.h>

#include "engine/core/paths.h"
#include "engine/core/text.h"
#include "engine/data/scene_reader.h"
#include "engine/testing/stage.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/interface_mesh.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"

static constexpr char kPage[] = R"(<object rect="fill"><Canvas/></object>)";
static constexpr char kList[] = R"(<object use="Controls/ScrollList" size="800 900"/>)";
static constexpr char kRow[] = R"(<object size="0 72"><Image/><HorizontalGroup spacing="12" padding="16 8 16 8"/>
    <object name="Picture" size="56 56"><Image radius="12"/></object>
    <object name="Title"><LayoutElement flexibleWidth="1"/><Label style="body"/></object>
    <object use="Controls/SecondaryButton" name="Open"><Button text="Open"/></object></object>)";

// A list with rows of equal height, each with a picture, a label and a button.
class List {
public:
    // The row is a switched-off template without a parent. Fill copies it into the content of the
    // view, so both must be set before the call. The frames at the end keep the first layout out
    // of the measurement.
    explicit List(int rows) {
        SceneObject* page = stage.Load(kPage);
        SceneObject* list = stage.Load(kList);
        list->SetParent(page);
        view = list->Get<ScrollView>();
        row = stage.Load(kRow);
        row->SetActive(false);
        Fill(rows);
        stage.Frame(3);
    }
    void Fill(int rows) {
        for (int i = 0; i < rows; ++i) {
            SceneObject* copy = row->Copy(view->content->object);
            copy->Child("Title")->Get<Label>()->SetText(Concat("Lesson ", i, ": energy"));
            // Switched on last, when the copy already has its text.
            copy->SetActive(true);
        }
    }

    Stage stage;
    ScrollView* view;
    SceneObject* row;
};

static void IdleFrame(benchmark::State& state) {
    Stage stage;
    SceneObject* page = stage.Load(kPage);
    // A grid of 50 by 50, up to (1470, 980). Every fifth object is an image, which gives 500
    // images and 2000 labels.
    for (int i = 0; i < 2500; ++i) {
        auto* object = SceneObject::Create("Object", page);
        static_cast<RectTransform*>(object->transform)->SetAnchoredPosition({float(i % 50) * 30, float(i / 50) * 20});
        if (i % 5) {
            object->Add<Label>()->SetText(Concat("Label ", i));
        } else {
            object->Add<Image>();
        }
    }
    stage.MovePointer({900, 500});
    stage.Frame(3);
    for (auto _ : state) stage.Frame();
    state.counters["target"] = 0.3;
}
BENCHMARK(IdleFrame)->Unit(benchmark::kMillisecond);

static void PointerOverTheSame(benchmark::State& state) {
    List list(1000);
    float at = 0;
    // Moves up in steps of 7 from 300 to 503 and then starts again at 300. No frame runs in the
    // loop, so this is the cost of the pointer alone.
    for (auto _ : state) list.stage.MovePointer({900, 300 + (at = at > 200 ? 0 : at + 7)});
}
BENCHMARK(PointerOverTheSame)->Unit(benchmark::kMillisecond);

static void OneLabelOf1000Rows(benchmark::State& state) {
    List list(1000);
    auto* label = list.view->content->object->Child(500)->Child("Title")->Get<Label>();
    int number = 0;
    for (auto _ : state) {
        // The number makes each text a new one; SetText returns at once for an equal text.
        label->SetText(Concat("Changed ", ++number));
        list.stage.Frame();
    }
    state.counters["target"] = 0.5;
}
BENCHMARK(OneLabelOf1000Rows)->Unit(benchmark::kMillisecond);

static void Make1000Rows(benchmark::State& state) {
    List list(0);
    for (auto _ : state) {
        list.Fill(1000);
        list.stage.Frame();
        // Clearing away the rows and the frame after it are not timed, and each round starts with
        // an empty list.
        state.PauseTiming();
        for (SceneObject* each : list.view->content->object->Children()) each->DestroyNow();
        list.stage.Frame();
        state.ResumeTiming();
    }
    state.counters["target"] = 60;
}
BENCHMARK(Make1000Rows)->Unit(benchmark::kMillisecond);

// What a frame of a list that scrolls costs, without the graphics device.
static void PaintAScrolledList(benchmark::State& state) {
    List list(1000);
    Painter painter;
    float at = 0;
    for (auto _ : state) {
        // Goes from 0 to just above 0.9 in steps of 0.001, then back to 0, so the position differs
        // in every frame.
        list.view->SetVerticalPosition(at = at > 0.9f ? 0 : at + 0.001f);
        list.stage.Frame();
        painter.Clear();
        for (const Canvas* canvas : RunningCanvases()) PaintCanvas(*canvas, painter);
    }
    state.counters["triangles"] = double(painter.corners.size()) / 3;
}
BENCHMARK(PaintAScrolledList)->Unit(benchmark::kMillisecond);
