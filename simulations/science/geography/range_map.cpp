/*
 * Paints the map of the chosen column, makes a legend of its ranges and compares the countries
 * touched last in bars. The column and the list of touched countries are the state that all of
 * this is drawn from, so Compare runs after either of them changes. A column chosen while the
 * object is inactive is only remembered; OnEnable then shows it.
 */
#include "simulations/science/geography/range_map.h"

#include <algorithm>

#include "engine/ui/image.h"
#include "foundation/text/language_manager.h"
#include "simulations/science/geography/unit_formater.h"

REGISTER_COMPONENT(RangeMap, FIELD(maps), FIELD(figures), FIELD(legend), FIELD(bars), METHOD(ShowColumn), METHOD(ShowCountry));

void RangeMap::OnEnable() {
    touched.clear();
    // With nothing touched this hides the bars without asking for a figure, so it also works
    // before a column is chosen.
    Compare();
    if (!column.empty()) ShowColumn(column);
}

void RangeMap::OnDisable() {
    if (figures) figures->ResetColors();
}

void RangeMap::ShowColumn(const std::string& newColumn) {
    column = newColumn;
    if (!object->IsActive()) return;
    Paint();
    MakeLegend();
    Compare();
}

void RangeMap::ShowCountry(const std::string& country) {
    if (!object->IsActive() || country.empty()) return;
    // Removed before it is put in front, so that a country touched twice doesn't fill two bars.
    // With two bars, touching A, B and C leaves C, B; touching B again gives B, C.
    std::erase(touched, country);
    touched.insert(touched.begin(), country);
    if (touched.size() > bars.size()) touched.resize(bars.size());
    Compare();
}

PaintMapByRange* RangeMap::Map() const {
    SceneObject* place = maps ? maps->Child(column) : nullptr;
    return place ? place->Get<PaintMapByRange>() : nullptr;
}

void RangeMap::Paint() {
    if (PaintMapByRange* map = Map()) map->PaintByRanges(column);
}

// ---- legend ----

void RangeMap::MakeLegend() {
    const PaintMapByRange* map = Map();
    if (!legend || !map || !legend->ChildCount()) return;
    const auto former = legend->Children();
    for (size_t i = 1; i < former.size(); ++i) former[i]->Destroy();
    // The first child stays as the hidden pattern for the next legend, so each copy has to be
    // switched on.
    former[0]->SetActive(false);
    for (const PaintMapByRange::PaintRange& range : map->thresholds) {
        if (range.min < 0) continue;  // without a figure
        SceneObject* entry = former[0]->Copy(legend);
        entry->SetActive(true);
        entry->GetBelowWithInactive<Image>()->SetColor(range.paintColor);
        entry->GetBelowWithInactive<TextGraphic>()->SetText(UnitFormater::FormatData(range.min));
    }
}

// ---- two countries ----

void RangeMap::Compare() {
    // Starting from 0 keeps negative figures, which stand for missing ones, from becoming the
    // measure.
    float most = 0;
    for (const std::string& country : touched) most = std::max(most, figures->GetValue(country, column));
    for (size_t i = 0; i < bars.size(); ++i) {
        if (!bars[i]) continue;
        bars[i]->SetActive(i < touched.size());
        if (i >= touched.size()) continue;
        const float figure = figures->GetValue(touched[i], column);
        const auto text = [&](const char* part) { return bars[i]->FindWithInactive(part)->Get<TextGraphic>(); };
        text("Name")->SetText(LanguageManager::GetMessage("NomesPaises", touched[i], "Translation"));
        text("Figure")->SetText(figure < 0 ? LanguageManager::GetMessage("MOObjectInfo", "NOT_AVAILABLE", "Translation")
                                           : CountryDataFormater::FormatData(figure, column));
        // The largest figure fills its bar: 50 beside 200 gives 0.25 and 1. A missing figure
        // counts as 0, and without a positive one nothing is divided.
        bars[i]->FindWithInactive("Ink")->Get<Image>()->SetFillAmount(most > 0 ? std::max(figure, 0.f) / most : 0);
    }
}
