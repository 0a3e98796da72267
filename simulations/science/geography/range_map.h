#pragma once
#include <string>

#include "engine/ui/label.h"
#include "simulations/science/geography/country_data_colour.h"
#include "simulations/science/geography/paint_map_by_range.h"

// A map in ranges of colours with its legend. The two countries that were touched last are compared below it.
class RangeMap : public Component {
public:
    Ref<SceneObject> maps;         // below it a PaintMapByRange for each column, on an object of its name
    Ref<CountryDataColour> figures;
    Ref<SceneObject> legend;       // gets a copy of its first child for each range
    std::vector<Ref<SceneObject>> bars;  // with "Name", "Figure" and "Bar/Ink", the newest country first

    void ShowColumn(const std::string& newColumn);
    void ShowCountry(const std::string& country);

    void OnEnable() override;
    void OnDisable() override;

private:
    PaintMapByRange* Map() const;
    void Paint();
    void MakeLegend();
    void Compare();

    std::string column;
    std::vector<std::string> touched;
};
