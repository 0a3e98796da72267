#pragma once
#include "engine/data/resources.h"
#include "simulations/science/geography/country_table.h"
#include "simulations/science/geography/meshs_color_control.h"

// The figures of countries, and the map painted by one of their columns: who reaches a value is marked.
class CountryDataColour : public Component, public CountryTable {
public:
    using DataHeader = CountryDataHeader;

    Ref<MeshsColorControl> colourControl;  // none: the figures alone
    std::shared_ptr<TextAsset> dataFile;
    char separator = ';';
    std::unordered_map<std::string, std::vector<std::string>> columns;  // fields by row

    void ReadFile();
    float GetValue(const std::string& id, const std::string& headerId) const;
    std::string GetString(const std::string& id, const std::string& headerId) const;

    float SetColourFloatProp(const std::string& headerId, float prop, Color colour);  // answers the value that counts
    void SetColourFloat(const std::string& headerId, float threshold, Color colour);
    void ResetColors();

    void OnCreate() override { ReadFile(); }
};

// For trying out a table while the scene runs.
class CountryDataColourTester : public Component {
public:
    Ref<CountryDataColour> cdc;  // none: the one beside it
    std::string testId;
    float testProp = 0;
    float testValue = 0;  // what the share amounts to
    Color testColour;

    void OnCreate() override;
    void OnUpdate() override;
};
