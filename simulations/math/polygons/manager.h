#pragma once
#include "engine/ui/label.h"
#include "scene_lessons/framework/lesson_manager.h"

// What only the lesson about polygons can do: links and buttons change its figures, and a label says what kind a figure
// is.
class PoligonosUniqueManager : public UniqueLessonManager {
public:
    Ref<SceneObject> quadrado, hexagonoRegular;
    Ref<SceneObject> nomeLados, diagonais;  // change together
    Ref<SceneObject> areaCirculo, defRegulares, classPoligonos;
    Ref<SceneObject> lados, angulos, trapezio, paralelogramo, trianguloEquilatero;  // take preset shapes
    Ref<SceneObject> labelMaker;
    Ref<TextGraphic> text;

    void Initialize() override;
    void StepWasSelected(const std::string& stepID) override;
    void ExecuteUniqueAction(const std::string& name) override;
    void SetText(const std::string& label);
    void ShowTerm(const std::string& term);  // of the translation file for kinds of figures

private:
    void ChangeSideCounts(const std::string& name);
    void ChangeFigures(const std::string& name);
    void ToggleRegularParts(const std::string& name);
    void TakeShape(const std::string& name);
};
