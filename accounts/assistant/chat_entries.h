#pragma once
#include <string>
#include <vector>

#include "accounts/assistant/assistant_records.h"
#include "engine/ui/button.h"

// An assistant or a thread in the lists of the chat.
class AIAssistantThreadPanelGUIHandler : public Component {
public:
    enum class PanelGUIType { ASSISTANT, THREAD };

    PanelGUIType myType = PanelGUIType::ASSISTANT;
    std::string myID;
    Ref<Button> selectButton, deleteButton;
    Ref<SceneObject> selectedPanel, unselectedPanel;
    std::vector<Ref<TextGraphic>> idDisplayers, nameDisplayers, descriptionDisplayers;

    void InitializePanel(const std::string& id, const std::string& name, const std::string& description, PanelGUIType type);
    void SetSelected(bool selected);
    void SelectRequested();
    void DeleteRequested();
    void OnCreate() override;
};

// A question or an answer. Where its label reads tags, the text is shown as the Markdown that it is.
class AIAssistantChatMessageGUIHandler : public Component {
public:
    Ref<TextGraphic> label, message;  // who speaks, and the text
    Ref<Button> moreButton;           // shows more of a very long one
    Ref<Button> filePrefab;           // hidden; copied for each file

    void SetMessage(std::string text);
    void ShowMore();
    void AddFile(const AssistantRecords::Annotation& file);
    void OnCreate() override;

private:
    std::string text;
    size_t shown = 0;
};
