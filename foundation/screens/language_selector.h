#pragma once
#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"

// The popup that lists languages to choose from.
class QelLanguageSelectorGUIHandler : public Component {
public:
    Ref<SceneObject> languageSelectorBtnPrefab;  // hidden; has labels "LanguageName" and "LanguageCode", images "Separator"
    Ref<RectTransform> popupPanel;
    int extraTopHeight = 80, minPopupHeight = 120, maxPopupHeight = 500;
    Ref<RectTransform> panelGrower;              // grows with the buttons
    Ref<ScrollView> scrollerToDisable;

    static QelLanguageSelectorGUIHandler* CreateSelectionGO(Callback<const std::string&> callback,
                                                            const std::vector<std::string>& availableLangs = {},
                                                            const std::string& forceLangSelected = "", SceneObject* parent = nullptr);
    void Initialize(Callback<const std::string&> callback, const std::string& forceLangSelected = "");
    void Initialize(Callback<const std::string&> callback, const std::vector<std::string>& availableLangs,
                    const std::string& forceLangSelected);
    void LanguageWasSelected(std::string lang);
    void DestroyWithoutSelecting() { object->Destroy(); }
    void RecalculatePanelHeight();

private:
    void AddButton(const std::string& code, bool isSelected, bool isLast);
    Routine FitHeight();

    Callback<const std::string&> selectorCallback;
    RoutineHandle fitting;
};

// On buttons that change the app's language: the scene is loaded anew in it.
class QelTranslationLangSetter : public Component {
public:
    std::string myBtnLanguage;

    void ChangeLanguageBtnClicked();
    void ChangeLanguage(std::string newLang);
    void ChangeLanguageToMyBtnLanguage() { ChangeLanguage(myBtnLanguage); }
    void GoToTopOfGUI() { StartRoutine(SetAsLastSibling()); }
    Routine SetAsLastSibling();
};
