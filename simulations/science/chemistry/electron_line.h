#pragma once
#include <vector>

#include "scene_lessons/basics/color_fade.h"

class ElectroPool;

// Cells on a square of size 1, from its upper right corner to the left, then downwards.
struct ElectronGrid {
    int columns = 1, rows = 1;

    Vec3 Place(const Transform& square, int n) const;  // in the world
};

void DestroyElectrons(std::vector<Ref<ColorFade>>& electrons);

// A button of a row: one more electron, or one fewer. It blinks when an electron moves.
class LineInterface : public Component {
public:
    Ref<ColorFade> blinker;  // none: the one beside it

    void Blink();
    void EnableInterface() { SwitchCollider(true); }
    void DisableInterface() { SwitchCollider(false); }

    void OnCreate() override;

private:
    void SwitchCollider(bool on);
};

// A row of an electron shell. What is too much for it goes into the next row of the shell. The repeats of its material's
// picture are its cells.
class ElectroLine : public Component {
public:
    int sx = 0, sy = 0;
    Ref<ElectroPool> pool;
    int maxElec = 0;
    std::vector<Ref<ColorFade>> elecs;  // the last one leaves first
    Ref<Transform> targetTransform;     // shows the cells; none: its own
    Ref<ElectroLine> nextLine;
    Ref<LineInterface> plusButton, minusButton;

    void AddElec();
    void AddElec(ColorFade* token);
    void RemoveElec();
    int ElecCount() const;
    bool Empty() const { return elecs.empty(); }  // this row alone
    bool Full() const;
    void SetPool(ElectroPool* to);
    void Reset();
    void ShowError();
    void EnableInterface();
    void DisableInterface();
    Vec3 GetElecPos(int n) const;

    void OnStart() override;

private:
    std::vector<ElectroLine*> Chain() const;  // from this row on
};
