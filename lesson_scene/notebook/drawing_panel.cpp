/*
 * Lets the learner draw over the screen, undo it and keep pictures of it. A press copies the
 * stroke or text prefab, dragging changes its points or place, and the release adds the arrowhead,
 * smooths a line by hand or gives a text the keys. Register appends every new drawing to
 * drawnObjects, where undone ones stay hidden behind the shown ones; Undo and Redo just move that
 * border. While showingGallery is set, pointer and shortcuts are ignored, until the gallery calls
 * GalleryWasHidden.
 */
#include "lesson_scene/notebook/drawing_panel.h"

#include <algorithm>
#include <cmath>
#include <ctime>

#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/platform/picture.h"
#include "engine/platform/preferences.h"
#include "engine/render/frame_drawing.h"
#include "engine/ui/canvas.h"
#include "foundation/screens/dialogs.h"
#include "foundation/text/translator.h"
#include "lesson_scene/notebook/drawing_gallery.h"

REGISTER_COMPONENT(QelAnnotationHandler, FIELD(contextID), FIELD(drawMode), FIELD(undoBtn), FIELD(redoBtn), FIELD(strokeMode),
                   FIELD(lineMode), FIELD(circleMode), FIELD(squareMode), FIELD(textMode), FIELD(arrowHeadMode), FIELD(colorPrev),
                   FIELD(colorSample), FIELD(colorPanel), FIELD(tools), FIELD(sizeUpBtn), FIELD(sizeDownBtn), FIELD(saveBtn), FIELD(galleryBtn), FIELD(galleryPrefabGO),
                   FIELD(strokesHolder), FIELD(strokePrefab), FIELD(textPrefab), FIELD(minDistForNewPoint), FIELD(decimationTolerance),
                   FIELD(smoothingInteractions), FIELD(segmentCount), FIELD(arrowheadAngle), FIELD(arrowheadLengthMultiplier),
                   FIELD(currColor), METHOD(Undo), METHOD(Redo), METHOD(SetColor), METHOD(ToggleColorPanel), METHOD(SizeUp),
                   METHOD(SizeDown), METHOD(SaveScreenshot), METHOD(ShowGallery), METHOD(DestroySelf), METHOD(ClearPlayerPrefs));

static constexpr const char* kLastColor = "AnnotationLastColor";
static constexpr const char* kLastWidth = "AnnotationLastIndex";

// "bench_0" gives a folder below Annotations; an id with a slash in it gives "", which
// SaveScreenshot refuses.
std::string QelAnnotationHandler::FolderOf(const std::string& contextID) {
    return IsSinglePathComponent(contextID) ? PersistentFolder() + "/Annotations/" + contextID : "";
}

// ---- the tools ----

static std::optional<Color> ColorFrom(const std::string& hex) { return ParseColor(hex.starts_with("#") ? hex : "#" + hex); }

// What the learner circles stays where it is.
void QelAnnotationHandler::OnEnable() { timeBefore_ = std::exchange(TheClock().timeScale, 0); }
// Puts back the speed found by OnEnable rather than 1, so a time that was already slowed stays so.
void QelAnnotationHandler::OnDisable() { TheClock().timeScale = timeBefore_; }

void QelAnnotationHandler::OnStart() {
    // Has to come first: ShowColor and ShowWidth below show what is loaded here.
    LoadPreferences();
    if (undoBtn) undoBtn->onClick.Add(this, &QelAnnotationHandler::Undo);
    if (redoBtn) redoBtn->onClick.Add(this, &QelAnnotationHandler::Redo);
    if (undoBtn) undoBtn->SetInteractable(false);
    if (redoBtn) redoBtn->SetInteractable(false);
    ConnectTool(strokeMode, Stroke);
    ConnectTool(lineMode, Line);
    ConnectTool(circleMode, Circle);
    ConnectTool(squareMode, Square);
    ConnectTool(textMode, Text);
    // The listeners above hear only changes, so the mode the panel starts with is applied by hand.
    SetMode(drawMode);
    if (arrowHeadMode) {
        arrowHeadMode->onChange.Add(this, [this](bool on) {
            createArrowhead = on;
            // Switching the line's toggle on also sets the mode, through the listener from
            // ConnectTool.
            if (on && lineMode && drawMode != Stroke) lineMode->SetOn(true);  // no other tool has a head
        });
    }
    ShowColor();
    if (sizeUpBtn) sizeUpBtn->onClick.Add(this, &QelAnnotationHandler::SizeUp);
    if (sizeDownBtn) sizeDownBtn->onClick.Add(this, &QelAnnotationHandler::SizeDown);
    if (saveBtn) saveBtn->onClick.Add(this, &QelAnnotationHandler::SaveScreenshot);
    if (galleryBtn) galleryBtn->onClick.Add(this, &QelAnnotationHandler::ShowGallery);
    SetShowGalleryBtnInteractivity();
    ShowWidth();
}

void QelAnnotationHandler::ConnectTool(Toggle* toggle, DrawMode mode) {
    if (!toggle) return;
    toggle->onChange.Add(this, [this, mode](bool on) {
        // Going off is ignored, so it doesn't matter whether the old tool goes off before or after
        // the new one goes on.
        if (on) SetMode(mode);
    });
}

// Words can be written anew with their own tool; the others draw over them.
void QelAnnotationHandler::SetMode(DrawMode mode) {
    drawMode = mode;
    if (auto* drawing = strokesHolder ? strokesHolder->Get<CanvasGroup>() : nullptr) drawing->SetBlocksPointer(mode == Text);
}

void QelAnnotationHandler::OnUpdate() {
    // While words are typed, Ctrl+Z must not take away drawings.
    if (showingGallery || IsTypingText()) return;
    for (const KeyStroke& stroke : Input().keyboard.strokes) {
        if (!stroke.control) continue;
        // Ctrl+Shift+Z has to be tested before plain Ctrl+Z, which would match it too.
        if (stroke.key == Key::Y || (stroke.key == Key::Z && stroke.shift)) {
            Redo();
        } else if (stroke.key == Key::Z) {
            Undo();
        }
    }
}

void QelAnnotationHandler::LoadPreferences() {
    // The index is used on the arrays without a further check, so a stored 9 becomes 5 here.
    currWidthIndex = std::clamp(GetIntPreference(kLastWidth, currWidthIndex), 0, int(availableWidths.size()) - 1);
    if (HasPreference(kLastColor)) currColor = ColorFrom(GetTextPreference(kLastColor)).value_or(currColor);
}

void QelAnnotationHandler::SavePreferencesNow() const {
    // Clamping keeps each share at two hex digits, so six digits and the final zero fit into text:
    // 0.5 becomes 128, written 80. Alpha isn't stored.
    const auto byte = [](float share) { return int(std::lround(Clamp01(share) * 255)); };
    char text[8];
    std::snprintf(text, sizeof text, "%02X%02X%02X", byte(currColor.r), byte(currColor.g), byte(currColor.b));
    SetPreference(kLastColor, std::string_view(text));
    SetPreference(kLastWidth, currWidthIndex);
    SavePreferences();
}

// The open panel keeps its colour and width, and its next change of either stores both again.
void QelAnnotationHandler::ClearPlayerPrefs() {
    DeletePreference(kLastColor);
    DeletePreference(kLastWidth);
    SavePreferences();
}

void QelAnnotationHandler::SetColor(const std::string& hex) {
    // Takes "00FF00" as well as "#00FF00"; a text that is no colour leaves the old one.
    currColor = ColorFrom(hex).value_or(currColor);
    ShowColor();
    SavePreferencesNow();
}

// The swatch of the chosen colour has a mark.
void QelAnnotationHandler::ShowColor() {
    if (colorPrev) colorPrev->SetColor(currColor);
    if (colorSample) colorSample->SetColor(currColor);
    if (!colorPanel) return;
    for (SceneObject* swatch : colorPanel->Children()) {
        // A swatch with a "Chosen" child must have an Image as well, since its colour is read
        // unchecked.
        if (SceneObject* mark = swatch->Child("Chosen")) mark->SetActive(swatch->Get<Image>()->GetColor() == currColor);
    }
}

void QelAnnotationHandler::ToggleColorPanel() {
    if (colorPanel) colorPanel->SetActive(!colorPanel->IsActiveSelf());
}

void QelAnnotationHandler::SetWidthIndex(int index) {
    // SizeUp and SizeDown pass the neighbouring index without looking, so the ends are held here.
    currWidthIndex = std::clamp(index, 0, int(availableWidths.size()) - 1);
    ShowWidth();
    SavePreferencesNow();
}

void QelAnnotationHandler::ShowWidth() {
    const int last = int(availableWidths.size()) - 1;
    // Strokes copy the width when they begin; those already drawn keep theirs.
    width = availableWidths[size_t(currWidthIndex)];
    if (sizeUpBtn) sizeUpBtn->SetInteractable(currWidthIndex < last);
    if (sizeDownBtn) sizeDownBtn->SetInteractable(currWidthIndex > 0);
    // Grows evenly from 0.7 to 1.2: index 1 of 6 widths gives 2 / 6 * 0.6 + 0.6 = 0.8.
    if (colorPrev) colorPrev->transform->SetLocalScale(Vec3(float(currWidthIndex + 1) / float(last + 1) * 0.6f + 0.6f));
}

// ---- drawing ----

static bool IsHeld(int64_t pointer) {
    if (pointer == PointerEvent::kMouse) return Input().mouse.left.held;
    // A touch that is no longer listed counts as let go, just like one marked released.
    return std::ranges::any_of(Input().touches, [&](const Touch& touch) { return touch.id == pointer && !touch.released; });
}

bool QelAnnotationHandler::IsDrawnBy(const PointerEvent& event) const {
    // An empty pointer_ equals no id, so drags and releases without an accepted press do nothing.
    return !showingGallery && event.button == PointerButton::Left && event.pointer == pointer_;
}

void QelAnnotationHandler::OnPointerDown(PointerEvent& event) {
    // A second finger is turned away while the first one still draws. Asking IsHeld, and not just
    // pointer_, keeps the panel from staying locked when a release never reached it.
    const bool isBusy = pointer_ && pointer_ != event.pointer && IsHeld(*pointer_);
    if (showingGallery || isBusy || event.button != PointerButton::Left) return;
    if (colorPanel) colorPanel->SetActive(false);
    pointer_ = event.pointer;
    currStroke = nullptr;
    currText = nullptr;
    // Points of strokes count from the middle of the screen: on 1920 x 1080 a press at (960, 580)
    // becomes (0, 40). The offset is fixed at the press, so one stroke has one origin.
    screenDelta = Vec2(Input().screenSize) * 0.5f;
    initClick = lastPoint = event.position - screenDelta;
    if (drawMode == Text) {
        StartText(event.position);
    } else {
        StartStroke();
    }
}

void QelAnnotationHandler::StartText(Vec2 at) {
    if (!textPrefab) return;
    SceneObject* drawn = textPrefab->Copy(strokesHolder->object);
    drawn->SetActive(true);
    drawn->transform->SetPosition(Vec3(at, 0));
    currText = drawn->GetBelowWithInactive<InputField>();
    if (currText && currText->label) {
        currText->label->SetColor(currColor);
        // Shares its index with the line widths, so both arrays need the same length: index 1
        // means width 5 and size 36.
        currText->label->SetFontSize(float(availableFontSizes[size_t(currWidthIndex)]));
        currText->onEndEdit.Add(this, &QelAnnotationHandler::EndText);
    }
    Register(drawn);
}

// The keys go back to the panel.
void QelAnnotationHandler::EndText() {
    // If typing ended because something else took the focus, that keeps it.
    if (!FocusedObject()) SetFocus(object);
}

void QelAnnotationHandler::StartStroke() {
    if (!strokePrefab) return;
    SceneObject* drawn = strokePrefab->Copy(strokesHolder->object);
    drawn->SetActive(true);
    currStroke = drawn->Get<QelAnnotationStrokeHandler>();
    currStroke->SetColor(currColor);
    // Brings the width to the scale of the pointer's positions: 5 on a canvas scaled by 2 gives
    // 10.
    currStroke->thickness = width * CanvasScaleOf(*object);
    currStroke->points = {lastPoint};
    // Registered at the press, not the release, so even a click without a drag can be undone.
    Register(drawn);
}

void QelAnnotationHandler::OnDrag(PointerEvent& event) {
    if (!IsDrawnBy(event)) return;
    // Until the release, a new text follows the pointer.
    if (currText) return currText->transform->SetPosition(Vec3(event.position, 0));
    if (!currStroke) return;
    const Vec2 point = event.position - screenDelta;
    if (drawMode == Stroke) {
        // lastPoint stays when a point is skipped, so slow moves add up: with a minimum of 5,
        // steps of 2 pixels are dropped at 2 and 4 and kept at 6.
        if (Length(point - lastPoint) < minDistForNewPoint) return;
        currStroke->points.push_back(point);
    } else {
        // These shapes are made anew from the first click at each move, so nothing of the earlier
        // outline remains.
        currStroke->points = drawMode == Line ? std::vector<Vec2>{initClick, point} : drawMode == Circle ? Ellipse(point) : Rectangle(point);
    }
    currStroke->MarkDirty();
    lastPoint = point;
}

void QelAnnotationHandler::OnPointerUp(PointerEvent& event) {
    if (!IsDrawnBy(event)) return;
    pointer_.reset();
    if (currStroke) {
        // Comes before the smoothing, as the head takes its direction from the last two points as
        // they were drawn.
        if (createArrowhead && (drawMode == Stroke || drawMode == Line)) AddArrowhead();
        if (drawMode == Stroke) currStroke->SmoothStroke(smoothingInteractions, decimationTolerance);
    }
    if (currText) currText->Focus();
    currStroke = nullptr;
    currText = nullptr;
}

// Its outline ends a little beyond its start, so that no gap is seen there.
std::vector<Vec2> QelAnnotationHandler::Ellipse(Vec2 to) const {
    // The drag spans the box around the ellipse: from (0, 0) to (100, 60) the middle is (50, 30)
    // and the radii are 50 and 30.
    const Vec2 middle = (initClick + to) / 2.f, radii = glm::abs(to - initClick) / 2.f;
    std::vector<Vec2> outline;
    for (int i = 0; i <= segmentCount; ++i) {
        // 32 segments give 33 points, the last on top of the first. The max keeps a segmentCount
        // of 0 from dividing by zero.
        const float angle = 2 * glm::pi<float>() * float(i) / float(std::max(segmentCount, 1));
        outline.push_back(middle + radii * Vec2(std::cos(angle), std::sin(angle)));
    }
    outline.push_back(middle + radii * Vec2(std::cos(0.01f), std::sin(0.01f)));
    return outline;
}

std::vector<Vec2> QelAnnotationHandler::Rectangle(Vec2 to) const {
    const Vec2 way = initClick - to;
    const float half = currStroke->thickness / 2;  // fills the last corner
    // Starts a little way along the first side and ends there too, so the first corner is passed
    // like the others. From (0, 0) to (30, 40) with thickness 10 the shift is 5 * 30 / 50 = 3.
    // Without a length there is no shift, and no division by zero.
    const Vec2 start = initClick + Vec2(Length(way) > 1e-5f ? -half * way.x / Length(way) : 0, 0);
    return {start, {to.x, initClick.y}, to, {initClick.x, to.y}, initClick, start};
}

static Vec2 Turned(Vec2 way, float degrees) {
    const float angle = glm::radians(degrees);
    return {way.x * std::cos(angle) - way.y * std::sin(angle), way.x * std::sin(angle) + way.y * std::cos(angle)};
}

// A part of its line: it comes and goes with it.
void QelAnnotationHandler::AddArrowhead() {
    const auto& line = currStroke->points;
    // A click without a drag has one point and so no direction.
    if (line.size() < 2) return;
    const Vec2 end = line.back(), way = end - line[line.size() - 2];
    // Length 1, pointing back along the line; if the last two points coincide it is zero, and the
    // head shrinks to a point.
    const Vec2 back = Length(way) > 1e-5f ? -way / Length(way) : Vec2(0);
    const float arm = currStroke->thickness * arrowheadLengthMultiplier;
    SceneObject* drawn = strokePrefab->Copy(currStroke->object);
    drawn->SetActive(true);
    auto* head = drawn->Get<QelAnnotationStrokeHandler>();
    head->SetColor(currStroke->GetColor());
    head->thickness = currStroke->thickness;
    // With 60 degrees the arms stand 30 to either side. For a line to the right of thickness 5 the
    // arm is 7.5 long, and the first one ends about (-6.5, -3.75) from the tip.
    head->points = {end + Turned(back, arrowheadAngle / 2) * arm, end, end + Turned(back, -arrowheadAngle / 2) * arm};
    head->MarkDirty();
}

// ---- undo ----

static bool IsShown(const Ref<SceneObject>& drawn) { return drawn && drawn->IsActiveSelf(); }

// Strokes have no input field and therefore never count as empty.
static bool IsEmptyText(const SceneObject& drawn) {
    const auto* words = drawn.GetBelowWithInactive<InputField>();
    return words && words->Text().empty();
}

// What was undone, and words that nobody wrote, go for good.
void QelAnnotationHandler::Register(SceneObject* drawn) {
    // With A, B and C drawn and C undone, drawing D destroys C and leaves A, B, D. References to
    // objects that are already gone are dropped as well.
    std::erase_if(drawnObjects, [](const Ref<SceneObject>& each) {
        if (IsShown(each) && !IsEmptyText(*each)) return false;
        if (each) each->Destroy();
        return true;
    });
    // Added after the clearing, because a new text is still empty and would be thrown away at
    // once.
    drawnObjects.push_back(drawn);
    if (undoBtn) undoBtn->SetInteractable(true);
    if (redoBtn) redoBtn->SetInteractable(false);
}

void QelAnnotationHandler::Undo() {
    // Searches from the end, past drawings that are already hidden.
    const auto last = std::find_if(drawnObjects.rbegin(), drawnObjects.rend(), IsShown);
    if (last == drawnObjects.rend()) return;
    (*last)->SetActive(false);
    if (redoBtn) redoBtn->SetInteractable(true);
    // last runs backwards, so last + 1 is the drawing before it; when there is none, nothing is
    // left to undo.
    if (undoBtn) undoBtn->SetInteractable(last + 1 != drawnObjects.rend());
}

void QelAnnotationHandler::Redo() {
    // The first hidden one is the one undone last, so redoing runs in the opposite order of
    // undoing.
    const auto first = std::ranges::find_if_not(drawnObjects, IsShown);
    if (first == drawnObjects.end()) return;
    // IsShown is also false for a reference whose object is gone, hence the check.
    if (*first) (*first)->SetActive(true);
    if (redoBtn) redoBtn->SetInteractable(first + 1 != drawnObjects.end());
    if (undoBtn) undoBtn->SetInteractable(true);
}

// ---- pictures ----

void QelAnnotationHandler::SaveScreenshot() {
    const std::string folder = FolderOf(contextID);
    if (folder.empty()) return LogError("QelAnnotationHandler: no folder can be called ", contextID);
    // Further presses are ignored until the running capture has finished, writing included.
    if (!capture_.IsRunning()) capture_ = StartRoutine(Capture(folder));
}

Routine QelAnnotationHandler::Capture(std::string folder) {
    if (tools) tools->SetAlpha(0);
    // The tools are transparent from the next drawn picture on, so the capture has to wait for the
    // end of the frame.
    co_await EndOfFrame();
    char name[64];
    const std::time_t now = std::time(nullptr);
    std::tm date{};
    localtime_r(&now, &date);
    std::strftime(name, sizeof name, "/annotation_%Y%m%d_%H%M%S.png", &date);
    const auto picture = std::make_shared<const Picture>(CaptureScreen());
    // Back before the slow encoding and writing, so the tools are missing only briefly.
    if (tools) tools->SetAlpha(1);
    // Owns the file name and shares the picture, and uses nothing of the panel while in the
    // background.
    const auto write = [picture, file = folder + name] {
        std::string error;
        WriteBytes(file, EncodePng(*picture, PictureChannels::Rgb), &error);
        return error;
    };
    const std::string error = co_await InBackground<std::string>(write);
    if (!error.empty()) {
        LogWarning("QelAnnotationHandler: the picture isn't kept: ", error);
        // After a failed write the gallery stays closed.
        QelUIMessageHandler::ShowSimpleAlert(QelTranslator::GetTerm("lesson", "pictureNotSaved"), QelTranslator::GetTerm("simpleDialogueOK"));
        co_return;
    }
    ShowGallery();
    SetShowGalleryBtnInteractivity();
}

void QelAnnotationHandler::ShowGallery() {
    if (!galleryPrefabGO) return;
    // Set after the check for the prefab: without a gallery nobody would call GalleryWasHidden,
    // and the panel would stay blocked.
    showingGallery = true;
    SceneObject* gallery = galleryPrefabGO->Copy(object);
    gallery->SetActive(true);
    gallery->Get<QelAnnotationGaleryHandler>()->Initialize(contextID, this);
}

void QelAnnotationHandler::SetShowGalleryBtnInteractivity() {
    if (galleryBtn) galleryBtn->SetInteractable(!ListFiles(FolderOf(contextID), ".png").empty());
}

void QelAnnotationHandler::OnCancel() {
    // Undone strokes and empty texts don't count as work: a panel whose single stroke was undone
    // closes on cancel.
    const auto isWork = [](const Ref<SceneObject>& drawn) { return IsShown(drawn) && !IsEmptyText(*drawn); };
    if (std::ranges::none_of(drawnObjects, isWork)) DestroySelf();
}

void QelAnnotationHandler::DestroySelf() {
    // The listener is called while the panel's object still exists.
    onDestroyListener();
    object->Destroy();
}
