/*
 * Runs the two kinds of entry on the chat screen: a row in the lists, for a thread or an
 * assistant, and a message in the history. Both connect their buttons in OnCreate and are filled
 * afterwards, by InitializePanel or by SetMessage and AddFile. A row keeps only an id and a type
 * and passes clicks on to AIAssistantManager. A message keeps its whole text but lays out just a
 * growing part of it.
 */
#include "accounts/assistant/chat_entries.h"

#include "accounts/assistant/assistant_manager.h"
#include "accounts/assistant/chat_markup.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "foundation/screens/template_parts.h"

REGISTER_COMPONENT(AIAssistantThreadPanelGUIHandler, FIELD(selectButton), FIELD(deleteButton), FIELD(selectedPanel), FIELD(unselectedPanel),
                   FIELD(idDisplayers), FIELD(nameDisplayers), FIELD(descriptionDisplayers));
REGISTER_COMPONENT(AIAssistantChatMessageGUIHandler, FIELD(label), FIELD(message), FIELD(moreButton), FIELD(filePrefab));

// ---- in the lists ----

void AIAssistantThreadPanelGUIHandler::OnCreate() {
    if (selectButton) selectButton->onClick.Add(this, &AIAssistantThreadPanelGUIHandler::SelectRequested);
    if (deleteButton) deleteButton->onClick.Add(this, &AIAssistantThreadPanelGUIHandler::DeleteRequested);
}

void AIAssistantThreadPanelGUIHandler::InitializePanel(const std::string& id, const std::string& name, const std::string& description,
                                                       PanelGUIType type) {
    const auto write = [](const std::vector<Ref<TextGraphic>>& labels, const std::string& text) {
        for (const auto& label : labels) {
            if (label) label->SetText(text);
        }
    };
    // The id and type decide where later clicks go, so a row must be initialized before it is
    // used.
    myID = id;
    myType = type;
    write(idDisplayers, id);
    write(nameDisplayers, name);
    write(descriptionDisplayers, description);
}

void AIAssistantThreadPanelGUIHandler::SetSelected(bool selected) {
    Show(selectedPanel, selected);
    Show(unselectedPanel, !selected);
}

void AIAssistantThreadPanelGUIHandler::SelectRequested() {
    myType == PanelGUIType::THREAD ? AIAssistantManager::SelectThread(myID) : AIAssistantManager::SelectAssistant(myID);
}

void AIAssistantThreadPanelGUIHandler::DeleteRequested() {
    if (myType == PanelGUIType::THREAD) return AIAssistantManager::DeleteThreadRequested(myID);
    LogInfo("SHOULD DELETE ASSISTANT ", myID);
}

// ---- in the history ----

void AIAssistantChatMessageGUIHandler::OnCreate() {
    if (moreButton) moreButton->onClick.Add(this, &AIAssistantChatMessageGUIHandler::ShowMore);
    // Only a RichLabel reports links; with a plain label, or none, there is nothing to connect.
    if (auto* rich = message ? message->As<RichLabel>() : nullptr) {
        rich->onLink.Add(this, [](const std::string& address) { OpenAddress(address); });
    }
}

void AIAssistantChatMessageGUIHandler::SetMessage(std::string newText) {
    text = std::move(newText);
    // An entry that was already extended starts again with the first portion of its new text.
    shown = 0;
    ShowMore();
}

// Laying out millions of letters would take seconds.
void AIAssistantChatMessageGUIHandler::ShowMore() {
    constexpr size_t kAtOnce = 12'000;
    // Begins at the start of the text each time, so that marks reaching across the old end are
    // converted whole. With cuts right at the limit, 30,000 letters show as 12,000, 24,000 and
    // 30,000, and then the button goes.
    const std::string_view part = StartOf(text, shown + kAtOnce);
    shown = part.size();
    // A label that doesn't read tags gets the Markdown as it was written.
    if (message) message->SetText(message->HasTags() ? TagsFromMarkdown(part) : std::string(part));
    if (moreButton) moreButton->object->SetActive(shown < text.size());
}

void AIAssistantChatMessageGUIHandler::AddFile(const AssistantRecords::Annotation& file) {
    const std::string name = FileName(file.text);
    // Name and id both become parts of a path on the device, so each must be a single component.
    // "sandbox:/mnt/data/diary.txt" gives "diary.txt", while an id like "../../out" gets no button
    // at all.
    if (!filePrefab || !IsSinglePathComponent(name) || !IsSinglePathComponent(file.file_path.file_id)) return;
    Button* button = CopyWith(filePrefab.Get(), filePrefab->object->Parent());
    button->object->SetActive(true);
    button->SetCaptionText(name);
    // The annotation is copied into the function, because the click may come long after the
    // caller's message is gone.
    button->onClick.Add(this, [file] { AIAssistantManager::OpenFile(file); });
}
