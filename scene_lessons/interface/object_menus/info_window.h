#pragma once
#include <string>
#include <vector>

#include "engine/ui/label.h"

// The one window of a scene in which info panels show their pieces, one panel at a time.
class MOInfoWindowManager : public Component {
public:
    using HideWindowListener = Callback<>;

    Ref<TextGraphic> titleText;

    static MOInfoWindowManager* Instance();  // made on first use

    // The panel shown before is told that it lost the window. Without a title the shown one stays.
    static void ShowInfo(const std::string& id, const std::string& title, const std::vector<Ref<RectTransform>>& content, HideWindowListener listener);
    static void HideWindow();
    static void ChangeCurrentTitle(const std::string& newTitle);
    static std::string GetCurrWindowID();

private:
    void MakeWindow();

    Ref<SceneObject> infoWindow, infoHolder;
    std::string currID;
    HideWindowListener currListener;
    static Ref<MOInfoWindowManager> _instance;
};
