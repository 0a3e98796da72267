#pragma once
#include "engine/ui/custom_graphic.h"
#include "engine/ui/label.h"
#include "simulations/math/function_graph/curve_drawer.h"

// A page of the graph panel: the curve that a drawer sends here, over the time of the run, with numbered lines.
class RunGraph : public CustomGraphic {
public:
    Ref<Fnc_DesenhadorDeFuncao> drawer;
    Ref<Fnc_Funcao> timeScale;  // from the function's arguments to seconds; none: they are seconds
    float end = 7;              // the argument at the end of a run
    Ref<Fnc_Funcao> goal;       // of seconds: a curve to run along, seen while its object is active
    Ref<Label> number;         // copied for each number beside the lines
    Ref<RectTransform> point;  // where the runner is now
    Color gridColor, axisColor;
    float areaOpacity = 0;     // of what lies between the curve and the axis

    void PontosDaFuncao(const CurveDrawing& drawing);

    void OnLateUpdate() override;

protected:
    void Build(CustomMesh& mesh) override;

private:
    // Numbered lines from `low` to `high`, a step apart.
    struct Scale {
        float low = 0, high = 1, step = 1;
        bool operator==(const Scale&) const = default;

        static Scale Around(float low, float high, int lines);
        float Share(float value) const { return (value - low) / (high - low); }
        int Lines() const { return int((high - low) / step + 1.01f); }
        float Line(int index) const { return low + float(index) * step; }
    };
    void FitScales();
    std::vector<Vec2> GoalCurve() const;
    Rect Page() const;  // without the room for the numbers
    Vec2 Place(Vec2 ofFunction) const;
    void AddGrid(CustomMesh& mesh) const;
    void AddCurve(CustomMesh& mesh, const std::vector<Vec2>& curve) const;
    void PutNumbers();
    void PutNumber(size_t index, const std::string& text, Vec2 place, TextAlign align);

    std::vector<std::vector<Vec2>> curves_;  // as the function has them
    std::vector<Vec2> goal_;
    Scale time_, value_;
    float seconds_ = 0;  // that a run takes; 0: there is none yet
    std::vector<Ref<Label>> numbers_;
    Rect numberedFor_;
};
