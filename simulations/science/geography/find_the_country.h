#pragma once
#include <string>
#include <vector>

#include "engine/ui/label.h"
#include "simulations/science/geography/map_countries.h"

// Asks for countries that fit a description, in any order. Who is wrong learns which country that was; after some tries the
// map shows the right one.
class FindTheCountry : public Component {
public:
    std::vector<std::string> answers;  // countries; their questions have their ids in the texts
    std::string texts = "CountriesOfTheWorld";
    int questions = 10;  // of a game; the next one may ask others
    int tries = 3;
    Color foundColour = Color::FromBytes(76, 195, 138);
    Ref<MapCountries> map;
    Ref<TextGraphic> question, remark;
    Event<> onSolved;

    void Begin();
    void Answer(const std::string& country);

    void OnEnable() override { Begin(); }
    void OnDisable() override;

private:
    void Ask();
    void Paint();
    void Say(const std::string& text) const;
    std::string Text(const std::string& id) const;
    Routine GoOn();

    std::vector<std::string> left, found;
    std::string lastAnswer;
    int wrong = 0;
    bool isWaiting = false;  // between two questions
};
