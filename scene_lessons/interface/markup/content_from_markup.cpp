/*
 * Turns the markup of lesson texts into interface pieces. GetContentFromText cleans the text,
 * splits it and hands the parts to a MarkupReader, which gathers plain lines into blocks and sends
 * bracketed tags to the functions that make single pieces. These copy a template of the style,
 * fill it and return its rectangle, or null where there is no template, and the reader leaves
 * nulls out. A piece whose text holds exactly one action becomes a button that calls the given
 * listener or, without one, the side panel's text manager.
 */
#include "scene_lessons/interface/markup/content_from_markup.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "foundation/core/package_resources.h"
#include "foundation/text/language_manager.h"
#include "foundation/widgets/text_sizes.h"
#include "scene_lessons/interface/markup/brackets.h"
#include "scene_lessons/interface/markup/content_sizes.h"
#include "scene_lessons/interface/side_panel/step_texts.h"

using Creator = ContentCreatorFromText;

static std::string Tagged(const std::string& action) { return Concat("[Action]", action, "[/Action]"); }

// Takes the text's action out of it.
static std::string TakeAction(std::string& text) {
    // With no action or with several, the result is "" and the text keeps its tags.
    const std::string action = Creator::FindUniqueAction(text);
    if (!action.empty()) text = Without(std::move(text), Tagged(action));
    return action;
}

static SceneObject* Piece(const std::string& prefab, const std::string& name = "") {
    SceneObject* piece = CopyOfStyleTemplate(prefab);
    if (piece && !name.empty()) piece->SetName(name);
    return piece;
}

static RectTransform* BoxOf(SceneObject* piece) { return piece ? piece->Get<RectTransform>() : nullptr; }

// Icons are labels, too: the text is the one whose size follows the learner's choice.
static TextGraphic* SetLetters(SceneObject& piece, const RectTransform* fontSizeRef, bool withMultiplier = true) {
    auto* copier = piece.GetBelowWithInactive<CopyFontSize>();
    TextGraphic* label = copier ? copier->Get<TextGraphic>() : nullptr;
    if (!label) label = piece.GetBelowWithInactive<TextGraphic>();
    // Set even when no label is found; a null reference replaces whatever the template had.
    if (copier) copier->referenceHeight = const_cast<RectTransform*>(fontSizeRef);
    if (!label || !fontSizeRef) return label;
    const float multiply = withMultiplier && copier ? copier->multiply : 1;
    // Cut down to a whole number: a height of 25 with a multiplier of 0.9 gives 22, not 22.5.
    // Without a copier the multiplier is 1.
    label->SetFontSize(float(int(fontSizeRef->Height() * multiply)));
    return label;
}

// ---- single pieces ----

std::string Creator::FindUniqueAction(const std::string& line) {
    const auto actions = AllBetween(line, "[Action]", "[/Action]");
    // Two actions in one text are as good as none, since one click could not tell which is meant.
    return actions.size() == 1 ? actions.front() : "";
}

std::string Creator::GetPrefab(const std::string& line, const std::string& defaultPrefab) {
    // The default counts only where "[Prefab" does not occur at all.
    return line.find("[Prefab") == line.npos ? defaultPrefab : BracketField(Trim(line), "Prefab");
}

std::string Creator::GetMessage(const std::string& line) { return BracketField(Trim(line), "Message"); }

void Creator::AddUniqueActionButton(const std::string& action, SceneObject* target, Graphic* targetGraphic, const ActionListener& actionListener) {
    auto* button = target->GetOrAdd<Button>();
    button->keyboard = false;
    if (targetGraphic) targetGraphic->catchesPointer = true;
    // The action and the listener are captured by copy, because the click comes long after the
    // text has been read. A listener replaces the default handling; it does not add to it.
    button->onClick.Add(button, [action, actionListener] {
        if (actionListener) return actionListener(action);
        if (auto* texts = SideHtmlContentManager::Instance()) texts->ExecuteUniqueAction(action);
    });
}

RectTransform* Creator::CreateTextContent(std::string text, RectTransform* fontSizeRef, const ActionListener& actionListener,
                                          const std::string& prefab, const std::string& prefabWithAction, const std::string& name) {
    // Has to come first: the action decides on the template, and its tags must be gone before the
    // label gets the text.
    const std::string action = TakeAction(text);
    SceneObject* piece = Piece(action.empty() ? prefab : prefabWithAction, name);
    if (!piece) return nullptr;
    TextGraphic* label = SetLetters(*piece, fontSizeRef);
    if (label) label->SetText(std::move(text));
    if (auto* adjuster = piece->Get<ContentTextLayoutAdjuster>()) adjuster->CalculateOffset();
    if (!action.empty()) AddUniqueActionButton(action, piece, label, actionListener);
    return BoxOf(piece);
}

RectTransform* Creator::CreateLineBreak() { return BoxOf(Piece("PageBreak")); }

RectTransform* Creator::CreateImageContent(std::string source, const ActionListener& actionListener) {
    const std::string action = TakeAction(source);
    SceneObject* piece = Piece("ContentImage", "ContentImage");
    if (!piece) return nullptr;
    auto* image = piece->Get<Image>();
    // The sprite is set before the size is worked out below. Spaces around the path are cut off,
    // as they may remain once the action is taken out.
    if (image) image->SetSprite(ZorResources::Load<Sprite>(std::string(Trim(source))));
    if (auto* size = piece->Get<ContentImageSizeController>()) size->SetPreferedSize();
    if (!action.empty()) AddUniqueActionButton(action, piece, image, actionListener);
    return BoxOf(piece);
}

RectTransform* Creator::CreateTableCellContent(std::string text, const ActionListener& actionListener, bool title) {
    static const Color kHead = Color::FromBytes(109, 126, 135);
    const std::string action = TakeAction(text);
    SceneObject* cell = Piece("ContentTableCell", "Cell");
    if (!cell) return nullptr;
    const auto* texts = SideHtmlContentManager::Instance();
    // Cells take the reference height as it is, without the template's multiplier. Without a text
    // manager the template's own size stays.
    TextGraphic* label = SetLetters(*cell, texts ? texts->GetFontSizeReference() : nullptr, false);
    if (label) label->SetText(std::move(text));
    if (title) {
        // Only images named Background are coloured, so other pictures in the cell's template keep
        // their look.
        for (auto* image : cell->GetAllBelowWithInactive<Image>()) {
            if (image->object->Name() == "Background") image->SetColor(kHead);
        }
        if (label) label->SetColor({1, 1, 1, 1});
    }
    if (!action.empty()) AddUniqueActionButton(action, cell, label, actionListener);
    return BoxOf(cell);
}

RectTransform* Creator::CreateTableContent(std::string source, const ActionListener& actionListener) {
    source = Without(Without(std::move(source), "[Table]"), "[/Table]");
    std::vector<std::vector<std::string>> rows;
    size_t columns = 0;
    // All rows are read before anything is built, because the grid needs the number of cells in
    // the longest one.
    for (const std::string& row : AllBetween(source, "[tr]", "[/tr]")) {
        rows.push_back(AllBetween(row, "[td]", "[/td]"));
        columns = std::max(columns, rows.back().size());
    }
    // Without a single cell no table is made, and the caller gets null.
    SceneObject* table = columns ? Piece("ContentTable", "ContentTable") : nullptr;
    if (!table) return nullptr;
    if (auto* grid = table->Get<GridGroup>()) grid->columns = int(columns);
    for (auto& row : rows) {
        // Fills short rows with empty texts. With rows of three and two cells, the second gets an
        // empty third one; otherwise the next row's first cell would move up into the gap.
        row.resize(columns);
        for (std::string& text : row) {
            // Comparing addresses tells the first row, whose cells become the head, even if
            // another row holds the same texts.
            RectTransform* cell = CreateTableCellContent(std::move(text), actionListener, &row == &rows.front());
            if (cell) cell->object->SetParent(table);
        }
    }
    if (auto* size = table->Get<ContentGridSizeAdjuster>()) size->SetPreferedSize();
    return BoxOf(table);
}

static RectTransform* SliderPiece(const std::string& line) {
    SceneObject* piece = Piece(Creator::GetPrefab(line, "MOInfoSlider"), BracketField(line, "Slider"));
    auto* slider = piece ? piece->GetBelowWithInactive<Slider>() : nullptr;
    const auto value = ParseNumber(BracketField(line, "Init"));
    if (!value) LogWarning("A slider without a value to begin with: ", line);
    // Without a readable Init the template's own value stays.
    if (slider && value) slider->SetValueSilently(*value);
    return BoxOf(piece);
}

static RectTransform* CheckboxPiece(const std::string& line) {
    SceneObject* piece = Piece(Creator::GetPrefab(line, "MOInfoCheckbox"), BracketField(line, "Checkbox"));
    auto* toggle = piece ? piece->GetBelowWithInactive<Toggle>() : nullptr;
    const auto on = ParseTruth(BracketField(line, "Init"));
    if (!on) LogWarning("A check box without a state to begin with: ", line);
    if (!toggle) return BoxOf(piece);
    if (on) toggle->SetOnSilently(*on);
    // The toggle's own caption is preferred; otherwise the first label below the piece serves.
    TextGraphic* label = toggle->caption ? toggle->caption.Get() : piece->GetBelowWithInactive<TextGraphic>();
    if (label) {
        label->SetText(BracketField(line, "Title"));
        label->object->SetActive(true);
    }
    return BoxOf(piece);
}

// ---- a whole text ----

namespace {

// Reads the parts in order and keeps three things between them: the position, the open block of
// plain lines and the finished pieces. The listener and the title are held by reference and the
// lines are views, so a reader must not outlive the call that makes it.
class MarkupReader {
public:
    MarkupReader(std::vector<std::string_view> lines, RectTransform* fontSizeRef, const Creator::ActionListener& listener, std::string& title)
        : lines_(std::move(lines)), letters_(fontSizeRef), listener_(listener), title_(title) {}

    Creator::Pieces Read() {
        for (at_ = 0; at_ < lines_.size(); ++at_) ReadLine(std::string(lines_[at_]));
        // A text may end without an empty line, and its last block would be lost without this.
        EndBlock();
        return std::move(pieces_);
    }

private:
    void Add(RectTransform* piece) {
        if (piece) pieces_.push_back(piece);
    }
    void AddText(std::string text, const std::string& prefab = "ContentText", const std::string& name = "ContentText") {
        // The same template goes in twice, so an action makes the piece clickable without changing
        // its look.
        Add(Creator::CreateTextContent(std::move(text), letters_, listener_, prefab, prefab, name));
    }
    // Below pictures and tables: an empty text, lower than its lines would be.
    void AddPause() {
        AddText("\n");
        auto* adjuster = pieces_.empty() ? nullptr : pieces_.back()->object->Get<ContentTextLayoutAdjuster>();
        if (adjuster) adjuster->fontPercToPullUp = 2.4f;
    }
    void EndBlock() {
        // Several empty lines in a row therefore make no empty pieces.
        if (block_.empty()) return;
        // The exchange hands the block over and leaves an empty one for the next lines.
        Add(Creator::CreateTextContent(std::exchange(block_, {}), letters_, listener_, "ContentText", "ContentTextWithAction", "ContentText"));
    }

    void ReadLine(std::string line) {
        const std::string action = TakeAction(line);
        // Moves the action to the end, so that the tag behind it is recognised:
        // "[Action]go[/Action][IndexPart]One[/IndexPart]" becomes
        // "[IndexPart]One[/IndexPart][Action]go[/Action]". A plain line that begins with an action
        // is likewise not taken for a tag.
        if (!action.empty()) line += Tagged(action);
        const std::string trimmed(Trim(line));
        if (trimmed.empty()) return EndBlock();
        if (!trimmed.starts_with('[')) {
            block_ += trimmed + "\n";
            return;
        }
        // Closes the open block first, so that pieces keep the order of the text.
        EndBlock();
        if (!ReadIndexTag(line, trimmed)) ReadTag(line, trimmed);
    }

    bool ReadIndexTag(const std::string& line, const std::string& trimmed) {
        const auto payload = [&](const char* tag) { return Without(Without(line, Concat('[', tag, ']')), Concat("[/", tag, ']')) + "\n"; };
        if (trimmed.starts_with("[IndexHeader")) {
            AddText(LanguageManager::GetMessage("INDEX_BTN") + "\n", "ContentIndexHeader");
        } else if (trimmed.starts_with("[IndexSDName")) {
            AddText(payload("IndexSDName"), "ContentSDName");
        } else if (trimmed.starts_with("[IndexLesson")) {
            AddText("\n" + payload("IndexLesson"), "ContentIndexLesson");
        } else if (trimmed.starts_with("[IndexPart")) {
            AddText(payload("IndexPart"), "ContentIndexPart");
        } else if (trimmed.starts_with("[IndexStep")) {
            // The action "selectStep:intro" names the piece "ContentIndexStep:intro". It is only
            // read here; the payload still holds it, and CreateTextContent makes the button from
            // it.
            const std::string step = Without(Creator::FindUniqueAction(line), "selectStep:");
            AddText(payload("IndexStep"), "ContentIndexStep", "ContentIndexStep:" + step);
        } else {
            return false;
        }
        return true;
    }

    void ReadTag(const std::string& line, const std::string& trimmed) {
        if (trimmed.starts_with("[Title]")) {
            // Makes no piece: the title goes out through the caller's string, and a later one
            // replaces an earlier one.
            title_ = Without(Without(line, "[Title]"), "[/Title]");
        } else if (trimmed.starts_with("[PageBreak]")) {
            Add(Creator::CreateLineBreak());
        } else if (trimmed.starts_with("[Image]")) {
            Add(Creator::CreateImageContent(Without(Without(line, "[Image]"), "[/Image]"), listener_));
            AddPause();
        } else if (trimmed.starts_with("[Table]")) {
            ReadTable();
        } else if (trimmed.starts_with("[Slider")) {
            Add(SliderPiece(trimmed));
        } else if (trimmed.starts_with("[Checkbox")) {
            Add(CheckboxPiece(trimmed));
        } else {
            LogWarning("[ContentCreatorFromText] Invalid tag found: ", trimmed);
        }
    }

    void ReadTable() {
        std::string source;
        for (size_t end = at_ + 1; end < lines_.size(); ++end) {
            // The closing tag has to begin a later part. Until it is found at_ stays put, so after
            // a table without an end only the opening part is skipped and the rest is read as
            // usual.
            if (!lines_[end].starts_with("[/Table]")) continue;
            // Joins the parts without a separator, so that a row spread over several lines becomes
            // one that AllBetween accepts. at_ stops at the closing part, and Read's own step then
            // goes past it.
            for (; at_ < end; ++at_) source += lines_[at_];
            source += lines_[end];
            Add(Creator::CreateTableContent(std::move(source), listener_));
            return AddPause();
        }
        LogWarning("A table without an end: ", lines_[at_]);
    }

    std::vector<std::string_view> lines_;
    RectTransform* letters_;
    const Creator::ActionListener& listener_;
    std::string& title_;
    size_t at_ = 0;
    std::string block_;  // plain lines that stand together
    Creator::Pieces pieces_;
};

}  // namespace

// Keeps empty parts, which the reader needs as ends of blocks: "a\n\nb" split at "\n" gives "a",
// "" and "b". The parts are views into the text and hold only as long as it does.
static std::vector<std::string_view> SplitAt(std::string_view text, std::string_view separator) {
    std::vector<std::string_view> parts;
    for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + separator.size())) parts.push_back(text.substr(0, end));
    parts.push_back(text);
    return parts;
}

Creator::Pieces Creator::GetContentFromText(std::string text, RectTransform* fontSizeRef, std::string& title, bool requireDoubleLine,
                                            const ActionListener& actionListener) {
    title.clear();
    // Carriage returns go before the split, or "\r\n\r\n" would not be seen as a double line
    // break.
    text = BracesToTags(Without(std::move(text), "\r"));
    // The views point into the local text, which lives until the reader is done. With "\n\n" as
    // separator, a single line break stays inside its part.
    return MarkupReader(SplitAt(text, requireDoubleLine ? "\n\n" : "\n"), fontSizeRef, actionListener, title).Read();
}
