/*
 * Fills the pop-up window, shows one of its texts at a time and scrolls to bookmarks. Loading
 * stores each text under its id and cuts it into blocks, which are copies of a sample label in one
 * common column; texts that are not on show stay there as inactive objects. All ways of changing
 * the text end in the same SetText, which hides the former one, shows the new one, goes to its
 * bookmark and then raises TextWasSelected. Scrolling runs as a routine over several frames, and a
 * new target stops the one before.
 */
#include "scene_lessons/interface/popups/popup_window.h"

#include <algorithm>

#include "foundation/core/style_manager.h"
#include "foundation/scene/tweener.h"
#include "foundation/widgets/text_sizes.h"
#include "scene_lessons/camera_input/rig/controls/interface_initializer.h"

REGISTER_COMPONENT(PopUpHandler, FIELD(sizes), FIELD(size), FIELD(textUISample), FIELD(topMenuIcon), FIELD(topTitle), FIELD(sideImageGO),
                   FIELD(sideImageImg), FIELD(nextText), FIELD(prevText), FIELD(nextBookmk), FIELD(prevBookmk), FIELD(okButton), FIELD(backButton),
                   FIELD(showTextNav), FIELD(showBookmkNav), FIELD(fromHtml), METHOD(NextText), METHOD(PrevText), METHOD(NextMark), METHOD(PrevMark),
                   METHOD(SelectBookmark), METHOD(FindBookMark), METHOD(TextBig), METHOD(TextSmall), METHOD(SetSize), METHOD(SetRawSize));
REGISTER_COMPONENT(PopUpTester, FIELD(texts), FIELD(puh));

// Arrows and picture may be absent from a window, so null is passed over.
static void SetActive(SceneObject* object, bool active) {
    if (object) object->SetActive(active);
}

// ---- the blocks of a text ----

using PopUpText = PopUpHandler::PopUpText;

// An empty text makes no blocks, which LoadRectTransforms uses to start a text that it fills with
// ready-made objects.
PopUpText::PopUpText(const std::string& text, std::string id, PopUpHandler* handler, bool fromHtml) : id(std::move(id)), handler(handler) {
    if (!text.empty()) LoadText(text, fromHtml);
}

// Even places hold words and odd places names: "P###intro###Q" gives P, intro, Q. There is always
// at least one part, and after a closing mark the last one is empty.
static std::vector<std::string> PartsOf(const std::string& text) {
    const std::string_view mark = PopUpHandler::bmMk;
    std::vector<std::string> parts;
    size_t start = 0;
    for (size_t at = text.find(mark); at != text.npos; at = text.find(mark, start)) {
        parts.push_back(text.substr(start, at - start));
        start = at + mark.size();
    }
    parts.push_back(text.substr(start));
    return parts;
}

// Adds to the blocks already there; only rawText starts afresh.
void PopUpText::LoadText(const std::string& text, bool /*fromHtml*/) {
    const std::vector<std::string> parts = PartsOf(text);
    rawText.clear();
    size_t i = 0;
    for (; i + 1 < parts.size(); i += 2) {
        // A blank part is skipped together with its name, because SelectBookmark uses one index
        // for both bookmarks and objects.
        if (Trim(parts[i]).empty()) continue;
        AddBlock(parts[i]);
        bookmarks.push_back(parts[i + 1]);
    }
    // What follows the last name has no bookmark. If the number of marks is odd, as in "A###m",
    // the loop has used up all parts and nothing is left for this line.
    if (i < parts.size() && parts[i].find_first_not_of(' ') != std::string::npos) AddBlock(parts[i]);
}

void PopUpText::AddBlock(const std::string& part) {
    std::string words;
    const bool centre = TrimFromHtml(part, words);
    rawText += words;
    SetupText(words, centre);
}

// Empty lines, however many and with whatever blanks, become one.
static std::string WithoutEmptyLines(const std::string& text) {
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        result += text[i];
        if (text[i] != '\n') continue;
        size_t last = i;
        // Steps from newline to newline as long as only spaces lie between them. In "a\n  \n\nb"
        // it ends on the third newline, so two are written and the result is "a\n\nb"; in "a\n  b"
        // it finds none, and the spaces before b are kept.
        for (size_t next = text.find_first_not_of(' ', i + 1); next != text.npos && text[next] == '\n'; next = text.find_first_not_of(' ', next + 1)) last = next;
        if (last > i) result += '\n';
        i = last;
    }
    return result;
}

// Turns these tags into newlines and leaves others, such as those for bold, in place. The two
// strings must be different objects, since the centre tag is looked for in the source after
// outText has lost it.
bool PopUpText::TrimFromHtml(const std::string& text, std::string& outText) {
    outText = text;
    for (const char* tag : {"<center>", "</center>", "<div></div>", "<br/>"}) outText = ReplaceAll(std::move(outText), tag, "\n");
    outText = WithoutEmptyLines(outText);
    return text.find("<center>") != text.npos;
}

void PopUpText::SetupText(const std::string& text, bool centre) {
    // Without a sample label that has a parent there is nowhere to put a block, and the text stays
    // empty.
    const RectTransform* column = handler ? handler->Column() : nullptr;
    if (!column) return;
    SceneObject* block = handler->textUISample->object->Copy(column->object);
    block->SetActive(true);
    auto* label = block->Get<TextGraphic>();
    label->SetText(text);
    if (centre) {
        label->SetAlign(TextAlign::Center);
        label->SetVerticalAlign(VerticalAlign::Top);
    }
    objects.push_back(block);
    texts.push_back(label);
}

// An object without a label of its own is shown and hidden with the text but has no letters to
// resize, so objects and texts can differ in length here.
void PopUpText::LoadRectTransform(RectTransform* target) {
    objects.push_back(target->object);
    if (auto* label = target->object->Get<TextGraphic>()) texts.push_back(label);
}

void PopUpText::SetShown(bool shown) {
    for (const auto& object : objects) SetActive(object, shown);
}

void PopUpText::SetSize(int to) {
    LogInfo("----------- Setting text sizes as ", to);
    for (const auto& label : texts) {
        if (label) label->SetFontSize(float(to));
    }
}

// ---- bookmarks ----

bool PopUpText::HaveBookMark(const std::string& bookmark) const { return !bookmark.empty() && std::ranges::count(bookmarks, bookmark); }

// An empty or unknown name becomes -1, which means the top; of two equal names the first is taken.
void PopUpText::SelectBookMark(const std::string& bookmark) {
    SelectBookmark(HaveBookMark(bookmark) ? int(std::ranges::find(bookmarks, bookmark) - bookmarks.begin()) : -1);
}

// A negative index goes to the top and leaves currentMark at 0, one beyond the end stays at the
// last mark. With three marks, NextMark at index 2 asks for 3 and gets 2 again, while PrevMark at
// 0 asks for -1 and goes to the top. A text without bookmarks is not scrolled at all.
void PopUpText::SelectBookmark(int index) {
    if (bookmarks.empty() || !handler) return;
    const int last = int(bookmarks.size()) - 1;
    if (handler->showBookmkNav) {
        SetActive(handler->prevBookmk, index > 0);
        SetActive(handler->nextBookmk, index < last);
    }
    currentMark = std::clamp(index, 0, last);
    SceneObject* block = index < 0 ? nullptr : objects[currentMark].Get();
    handler->ScrollTo(block ? block->Get<RectTransform>() : nullptr);
}

void PopUpHandler::NextMark() {
    if (const auto text = currentText) text->NextMark();
}

void PopUpHandler::PrevMark() {
    if (const auto text = currentText) text->PrevMark();
}

void PopUpHandler::SelectBookmark(const std::string& mark) {
    if (const auto text = currentText) text->SelectBookMark(mark);
}

void PopUpHandler::FindBookMark(const std::string& mark) {
    if (!currentText) return;
    // Works on a copy of the ids, because SetText raises an event whose listeners may load more
    // texts. The search does not stop at a match, so if several texts have the mark, the last of
    // them stays on show.
    for (const std::string& id : std::vector<std::string>(ids)) {
        const auto text = texts[id];
        if (!text->HaveBookMark(mark)) continue;
        if (text != currentText) SetText(id, "");
        text->SelectBookMark(mark);
    }
}

// ---- filling the window ----

RectTransform* PopUpHandler::Column() const {
    const SceneObject* column = textUISample ? textUISample->object->Parent() : nullptr;
    return column ? column->Get<RectTransform>() : nullptr;
}

// Numbers below ten get a leading zero: TEXT_09, then TEXT_10. The counter is shared by all
// windows and also counts texts that came with an id.
std::string PopUpHandler::IdFor(std::string id) const {
    return id.empty() ? Concat(defaultId, idCount < 10 ? "0" : "", idCount) : id;
}

// The texts make room for it, but on upright screens it stands above them.
void PopUpHandler::ShowPicture(std::shared_ptr<Sprite> picture) {
    if (!picture) return;
    if (sideImageImg) sideImageImg->SetSprite(std::move(picture));
    SetActive(sideImageGO, true);
    RectTransform* column = Column();
    if (!column || InterfaceInitializer::IsVertical()) return;
    // The right edge of the column moves to 60 percent of its parent's width, and the zero offset
    // puts it exactly there.
    column->SetAnchorMax({0.6f, 1});
    column->SetOffsetMax({0, 0});
}

// Title and icon change with every load, even if the text itself stays hidden; without an icon the
// tip's is used. A missing picture leaves the former one and the column's width as they are.
void PopUpHandler::LoadText(std::string id, const std::string& text, const std::string& title, std::shared_ptr<Sprite> icon,
                            std::shared_ptr<Sprite> sideImage) {
    id = IdFor(std::move(id));
    ++idCount;
    if (topTitle) {
        topTitle->SetText(title);
        if (auto* letters = topTitle->object->Get<CopyFontSize>()) letters->CalculateSize();
    }
    if (topMenuIcon) topMenuIcon->SetSprite(icon ? std::move(icon) : StyleManager::GetResource<Sprite>("PopUpTip"));
    ShowPicture(std::move(sideImage));

    if (const auto known = texts.find(id); known != texts.end()) {
        known->second->LoadText(text, fromHtml);
        // New blocks are created active, so they must be hidden again unless their text is the one
        // on show.
        if (known->second != currentText) known->second->SetOff();
    } else {
        texts[id] = std::make_shared<PopUpText>(text, id, this, fromHtml);
        if (currentText) texts[id]->SetOff();
        ids.push_back(id);
    }
    if (!currentText) {
        SetText(0);
    } else if (showTextNav && ids.size() > 1) {
        // A new text comes last in the order, so only the way forward can open up: with "a" on
        // show and "b" just added, 0 + 1 is less than 2.
        SetActive(nextText, PositionOf(currentText->id) + 1 < int(ids.size()));
    }
}

void PopUpHandler::LoadRectTransforms(std::string id, const std::vector<RectTransform*>& transforms) {
    id = IdFor(std::move(id));
    ++idCount;
    const auto text = std::make_shared<PopUpText>("", id, this, fromHtml);
    for (RectTransform* target : transforms) {
        if (!target) continue;
        // The objects are moved into the column, not copied, so they leave their former parent.
        if (const RectTransform* column = Column()) target->object->SetParent(column->object, Placement::KeepWorld);
        text->LoadRectTransform(target);
    }
    // A new id gives null here and has to enter the order before SetText looks up its position. A
    // replaced text keeps its place in the order, and SetText can still hide it through
    // currentText.
    const auto former = std::exchange(texts[id], text);
    if (!former) ids.push_back(id);
    const bool takesItsPlace = former && former == currentText;
    if (!currentText || takesItsPlace) {
        SetText(id, "");
    } else {
        text->SetOff();
    }
}

// ---- showing a text ----

int PopUpHandler::PositionOf(const std::string& id) const { return int(std::ranges::find(ids, id) - ids.begin()); }

void PopUpHandler::SetText(int index) {
    // Clamping makes the first and last text the ends of the row. The id is copied because
    // listeners of the event may change the list it comes from.
    if (!ids.empty()) SetText(std::string(ids[std::clamp(index, 0, int(ids.size()) - 1)]), "");
}

void PopUpHandler::SetText(const std::string& id, const std::string& bookmark) {
    const auto text = texts.find(id);
    if (text == texts.end()) return;
    // With a single text the arrows stay as they are.
    if (ids.size() > 1 && showTextNav) {
        SetActive(prevText, PositionOf(id) > 0);
        SetActive(nextText, PositionOf(id) + 1 < int(ids.size()));
    }
    // The copy keeps the text alive even if its entry in the map is replaced meanwhile.
    SetText(std::shared_ptr<PopUpText>(text->second), bookmark);
}

void PopUpHandler::SetText(const std::shared_ptr<PopUpText>& text, const std::string& bookmark) {
    // Hiding comes before showing, so that a text selected again while on show ends up visible.
    if (currentText) currentText->SetOff();
    currentText = text;
    text->SetOn();
    text->SelectBookMark(bookmark);
    // Comes last, so listeners find the new text already current and on show.
    TextWasSelected(text.get(), bookmark);
}

void PopUpHandler::StepText(int by) { SetText(currentText ? PositionOf(currentText->id) + by : 0); }

// ---- sizes ----

void PopUpHandler::SetSize(int index) {
    // An empty list has no valid range to clamp to.
    if (sizes.empty()) return;
    size = std::clamp(index, 0, int(sizes.size()) - 1);
    SetRawSize(sizes[size]);
}

// Applies to every loaded text, hidden ones included. The chosen index is left alone, so TextBig
// and TextSmall go on from the last SetSize.
void PopUpHandler::SetRawSize(int to) {
    LogInfo("********* Setting text sizes as ", to);
    for (const auto& [id, text] : texts) text->SetSize(to);
}

// ---- scrolling ----

void PopUpHandler::ScrollTo(RectTransform* element) {
    RectTransform* column = Column();
    auto* scroll = column ? column->object->GetNearest<ScrollView>() : nullptr;
    if (!scroll) return;
    // Otherwise the old movement would go on and pull against the new one, or away from the top.
    scrolling.Stop();
    if (!element) return scroll->SetVerticalPosition(1);
    auto* window = static_cast<RectTransform*>(scroll->transform);
    window->RebuildLayout();  // the text may have come just now
    // Position 1 is the top and 0 the bottom. With a column of 900 in a window of 300, 600 are
    // hidden; an element 300 below the top gives 1 - 300 / 600 = 0.5, and one at 750 gives -0.25,
    // which is clamped to 0. If all of it fits, the position is 1.
    const float hidden = column->Height() - window->Height();
    const float top = column->ToLocal(element->ToWorld({0, element->LocalRect().max.y, 0})).y;
    const float below = column->LocalRect().max.y - top;
    scrolling = StartRoutine(TweenScrollToPos(scroll, hidden > 0 ? Clamp01(1 - below / hidden) : 1));
}

Routine PopUpHandler::TweenScrollToPos(Ref<ScrollView> scroll, float endPos) {
    constexpr float kSeconds = 0.3f;
    const float start = scroll->VerticalPosition();
    for (float left = kSeconds; left > 0;) {
        co_await NextFrame();
        // The view may have been destroyed during the wait, so it is checked after each frame
        // before it is used.
        if (!scroll || scroll->IsDragged()) co_return;  // the finger has it
        left -= FrameTime();
        scroll->SetVerticalPosition(start + Tweener::SenoidalTween(1 - left / kSeconds) * (endPos - start));
    }
    // The last frame seldom ends at exactly 0.3 seconds, so the goal is set once more without the
    // curve.
    scroll->SetVerticalPosition(endPos);
}

// ---- closing ----

void PopUpHandler::RegisterReturn(const Callback<>& callback) {
    // Adds to what the buttons already do, so several callbacks can be registered.
    for (const auto& button : {okButton, backButton}) {
        if (button) button->onClick.Add(callback);
    }
}

void PopUpTester::OnStart() {
    for (const std::string& text : texts) {
        // The empty id gives each text a number of its own, so they become separate texts to page
        // through.
        if (puh) puh->LoadText("", text, "", nullptr, nullptr);
    }
}
