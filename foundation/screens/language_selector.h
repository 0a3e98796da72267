#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "foundation/screens/list_popup.h"

// The popup that lists languages to choose from.
class QelLanguageSelectorGUIHandler : public ListPopup {
public:
    Ref<SceneObject> languageSelectorBtnPrefab;  // hidden; has labels "LanguageName" and "LanguageCode", images "Separator"

    // No languages given: all that the app has. An empty list stays empty.
    static QelLanguageSelectorGUIHandler* CreateSelectionGO(Callback<const std::string&> callback,
                                                            const std::optional<std::vector<std::string>>& availableLangs = {},
                                                            const std::string& forceLangSelected = "", SceneObject* parent = nullptr);
    void Initialize(Callback<const std::string&> callback, const std::string& forceLangSelected = "");
    void Initialize(Callback<const std::string&> callback, const std::vector<std::string>& availableLangs,
                    const std::string& forceLangSelected);
    void LanguageWasSelected(std::string lang);

private:
    void AddButton(const std::string& code, bool isSelected, bool isLast);

    Callback<const std::string&> selectorCallback;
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
