/*
 * Puts titles, texts, sliders and check boxes into the side panel's tab or, on upright screens,
 * directly into the parent of the content holder. The tab keeps its own list; the upright pieces
 * are remembered in one list that all callers share, and the searches for sliders and check boxes
 * read it. The orientation is asked anew at each call, so after a turn the page has to be cleared
 * and filled again.
 */
#include "simulations/science/geography/know_more_page.h"

#include "foundation/widgets/text_sizes.h"
#include "scene_lessons/interface/markup/brackets.h"
#include "scene_lessons/interface/markup/content_from_markup.h"
#include "scene_lessons/interface/side_panel/content_menu.h"
#include "scene_lessons/interface/side_panel/step_texts.h"

static std::vector<Ref<SceneObject>> aboveText;  // on upright screens

void KnowMorePage::Clear() {
    ContentMenu::RemoveKnowMoreContent();
    // The list is emptied before its pieces are destroyed, so it holds none of them afterwards.
    for (const auto& piece : std::exchange(aboveText, {})) {
        if (piece) piece->Destroy();
    }
}

void KnowMorePage::Show() {
    ContentMenu::Show();
    ContentMenu::SetKnowMoreTabShowing();
    auto* page = ContentMenu::IsVertical() ? ContentMenu::GetContentHolder()->object->GetNearest<ScrollView>() : nullptr;
    if (page) page->SetVerticalPosition(1);
}

void KnowMorePage::Add(RectTransform* piece) {
    if (!piece) return;
    if (!ContentMenu::IsVertical()) return ContentMenu::AddContentToList(piece);
    // Pieces that are gone or about to go must leave the list first, as its length gives the next
    // position: with two pieces left, the new one gets index 2, right after them.
    std::erase_if(aboveText, [](const auto& former) { return !former || former->IsDoomed(); });
    piece->object->SetParent(ContentMenu::GetContentHolder()->object->Parent());
    piece->object->SetSiblingIndex(int(aboveText.size()));
    aboveText.push_back(piece->object);
}

template <class T>
static std::vector<T*> AboveText() {
    std::vector<T*> all;
    for (const auto& piece : aboveText) {
        if (!piece || piece->IsDoomed()) continue;
        const auto found = piece->GetAllBelowWithInactive<T>();
        all.insert(all.end(), found.begin(), found.end());
    }
    return all;
}

Slider* KnowMorePage::FindSlider(const std::string& name) {
    for (Slider* slider : AboveText<Slider>()) {
        if (slider->object->Name() == name) return slider;
    }
    // Reached on upright screens too, when no piece above the text has a slider of that name.
    return ContentMenu::GetSliderFromKnowMoreTab(name);
}

std::vector<Toggle*> KnowMorePage::Toggles() {
    return ContentMenu::IsVertical() ? AboveText<Toggle>() : ContentMenu::GetTogglesFromKnowMoreTab();
}

// ---- pieces ----

static RectTransform* LetterSize() {
    const auto* texts = SideHtmlContentManager::Find();
    return texts ? texts->GetFontSizeReference() : nullptr;
}

TextGraphic* KnowMorePage::AddMarkup(const std::string& markup) {
    // Stays null when the markup yields no text, so callers have to check the answer.
    TextGraphic* last = nullptr;
    std::string title;
    for (RectTransform* piece : ContentCreatorFromText::GetContentFromText(markup, LetterSize(), title)) {
        Add(piece);
        if (auto* label = piece->object->GetBelowWithInactive<TextGraphic>()) last = label;
    }
    return last;
}

RectTransform* KnowMorePage::MakeText(const std::string& name, const std::string& text, bool isOnPage) {
    SceneObject* piece = CopyOfStyleTemplate("MOInfoText");
    auto* label = piece ? piece->GetBelowWithInactive<TextGraphic>() : nullptr;
    if (!label) return nullptr;
    piece->SetName(name);
    label->SetText(text);
    // The letters follow the reference of the step's texts instead of keeping the template's size.
    if (isOnPage) label->object->GetOrAdd<CopyFontSize>()->referenceHeight = LetterSize();
    return piece->Get<RectTransform>();
}

RectTransform* KnowMorePage::MakeTitle(const std::string& name, const std::string& text) {
    // Red 19, green 103 and blue 146 of 255.
    static const Color kNames{0.07450981f, 0.40392157f, 0.57254905f, 1};
    RectTransform* piece = MakeText(name, text);
    auto* label = piece ? piece->object->GetBelowWithInactive<TextGraphic>() : nullptr;
    if (!label) return piece;
    label->SetColor(kNames);
    label->SetBold(true);
    // MakeText has added this component, because its isOnPage is true unless told otherwise.
    label->Get<CopyFontSize>()->multiply = 1.2f;
    return piece;
}
