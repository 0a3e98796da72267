#pragma once
#include <vector>

#include "engine/ui/custom_graphic.h"

// Draws an atom: its nucleus, and a ring with electrons for each shell.
class ShellPicture : public CustomGraphic {
public:
    Color ringColor, electronColor, fullColor;  // full: of all electrons of an atom that is complete
    float nucleus = 0.13f;                      // share of the picture's size

    void Show(std::vector<int> electrons, int rings, bool complete);

protected:
    void Build(CustomMesh& mesh) override;

private:
    std::vector<int> shells;
    int ringCount = 0;
    bool isComplete = false;
};
