#pragma once
#include <vector>

#include "engine/ui/label.h"
#include "simulations/science/chemistry/periodic_table.h"
#include "simulations/science/chemistry/shell_picture.h"
#include "simulations/science/chemistry/table_view.h"

// Leads through the filling of electron shells: which atom comes next, what is still wrong, and a picture of the atom.
class ShellExercise : public Component {
public:
    Ref<PeriodicTable> table;
    Ref<Transform> slot;              // where the element lies meanwhile
    std::vector<int> road;            // atomic numbers, from easy to hard
    std::vector<Ref<SceneObject>> rows;  // of all shells; one more is seen than the atom needs
    Ref<RectTransform> board;         // with the picture; on upright screens it stands below the rows
    Vec2 boardSize{840, 860}, uprightBoardSize{900, 430};
    Vec3 belowRows{4.6f, -2.75f, 0};  // where the board's middle is there, from the last row
    Ref<TableView> view;              // begins above the electrons that wait there
    Ref<ShellPicture> picture;
    Ref<TextGraphic> title, nucleus, message;
    Ref<SceneObject> hint, next;      // what is offered by turns
    Ref<SceneObject> another;         // leads back to the table

    void Next();
    void Hint();
    void ChooseAnother();

    void OnEnable() override;
    void OnDisable() override;
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    void Put(int atomicNumber);
    void Refresh();
    std::string FirstMistake() const;
    std::string ElectronsLeft() const;
    std::string Praise() const;

    Ref<Transform> usualSlot;
    int lastAtom = 0;    // the learner goes on with it
    Vec3 boardPlace{0};  // on wide screens
};
