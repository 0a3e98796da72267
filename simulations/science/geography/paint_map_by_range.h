#pragma once
#include "engine/data/resources.h"
#include "simulations/science/geography/country_table.h"
#include "simulations/science/geography/meshs_color_control.h"

// Paints a map by one column of a table: each range of figures has its colour.
class PaintMapByRange : public Component, public CountryTable {
public:
    using DataHeader = CountryDataHeader;
    struct PaintRange {
        float min = 0, max = 10;  // neither of them belongs to it
        Color paintColor;
    };

    Ref<MeshsColorControl> colourControl;
    std::shared_ptr<TextAsset> dataFile;
    char separator = ';';
    std::vector<PaintRange> thresholds;  // the last one that a figure lies in counts
    std::unordered_map<std::string, std::vector<float>> columns;  // figures by row

    void ReadFile();
    void PaintByRanges(const std::string& headerId);
    void ResetColors();

    void OnCreate() override { ReadFile(); }
};
