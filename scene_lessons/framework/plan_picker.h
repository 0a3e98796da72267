#pragma once
#include <string>

#include "engine/core/component.h"

class Track;

// Offers all tracks, by the scenes they begin in, where a scene has several: a button over the lesson opens the list.
class SDPopupCreator : public Component {
public:
    Ref<SceneObject> myPopUpPanel, buttonSDLoader;

    void CreateSDPopup();
    void ShowPopUp(bool show);
    void LoadSD(const std::string& scenefile, const std::string& sd);

    void OnStart() override;

private:
    void AddTrack(const SceneObject& button, SceneObject& list, const Track& track);
};
