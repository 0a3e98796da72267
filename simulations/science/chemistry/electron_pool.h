#pragma once
#include <vector>

#include "scene_lessons/kit/messages/clicked_messages.h"
#include "simulations/science/chemistry/electron_line.h"

// The electrons of an atom, which a learner shares out among its shells. It knows how many belong into each.
class ElectroPool : public Component {
public:
    Ref<Transform> sampleElec;  // copied for each electron; without one the component goes
    float spacing = 0.5f;
    int gridX = 10, gridY = 10;
    int startPool = 10;         // electrons at the start; 0: none
    std::vector<Ref<ColorFade>> elecs;      // the last one leaves first
    std::vector<Ref<ElectroLine>> lines;    // the first row of each shell, from the innermost one
    std::vector<int> gabarito;              // how many electrons belong into each shell
    Ref<ButtonPress> nextButton;
    bool lockButton = false;                // it takes clicks only while everything is right
    Ref<SceneObject> endListener;           // hears "ElectroPoolEnd" when it is
    int setUpId = 0;                        // of how many electrons; 0: not set up
    Color blinkColor;
    Event<> onChange;                       // an electron has moved, or the atom is another one

    void SetUp(int count);
    void Reset();
    void ResetStart();
    void CheckAnswer();
    bool CheckList();
    bool CheckElec(bool showError);  // what is wrong flashes, if wanted
    ColorFade* GetElec();
    void AddElec(ColorFade* token);
    Vec3 GetElecPos(int n) const;
    bool Empty() const { return elecs.empty(); }
    void EnableInterface();
    void DisableInterface();
    void RegistryTest(SceneObject* target);

    static int LayerAmount(int layer) { return layer >= 0 && layer <= 3 ? 4 * layer + 2 : 0; }
    static void AddtoList(std::vector<int>& list, int index, int amount);
    static std::vector<int> CorrectLines(int amount);

    void OnStart() override;

private:
    void MakeElectron();
};
