#pragma once
#include <array>
#include <optional>
#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/toggle.h"
#include "lesson_scene/notebook/drawing_stroke.h"

// Lets the learner draw over the whole screen: lines by hand, straight ones, ellipses, rectangles, arrows and words.
// The drawing lasts as long as the panel, and time stands still below it; pictures of the screen are kept, in a folder for
// each step.
class QelAnnotationHandler : public Component, public IPointerDown, public IPotentialDrag, public IDrag, public IPointerUp, public ICancel {
public:
    enum DrawMode { Stroke, Line, Circle, Square, Text };

    std::string contextID = "menu";  // names the folder of the pictures
    DrawMode drawMode = Stroke;
    bool showingGallery = false;
    Ref<Button> undoBtn, redoBtn;
    Ref<Toggle> strokeMode, lineMode, circleMode, squareMode, textMode, arrowHeadMode;
    Ref<Image> colorPrev;   // as large as the lines are wide
    Ref<Image> colorSample;  // the same colour at one size
    Ref<SceneObject> colorPanel;
    Ref<CanvasGroup> tools;  // not seen in the pictures
    Ref<Button> sizeUpBtn, sizeDownBtn, saveBtn, galleryBtn;
    Ref<SceneObject> galleryPrefabGO;
    Ref<RectTransform> strokesHolder;
    Ref<SceneObject> strokePrefab, textPrefab;
    float minDistForNewPoint = 5;
    float decimationTolerance = 5;
    int smoothingInteractions = 2;
    int segmentCount = 32;
    bool createArrowhead = false;
    float arrowheadAngle = 60;
    float arrowheadLengthMultiplier = 1.5f;
    Color currColor{0, 0, 1, 1};
    float width = 5;
    static constexpr std::array<float, 6> availableWidths{3, 5, 8, 11, 15, 20};
    static constexpr std::array<int, 6> availableFontSizes{30, 36, 48, 56, 60, 68};
    int currWidthIndex = 1;
    std::vector<Ref<SceneObject>> drawnObjects;  // the hidden ones at the end can be brought back

    static std::string FolderOf(const std::string& contextID);  // "" for one that is no folder's name

    void Undo();
    void Redo();
    void SetColor(const std::string& hex);
    void ToggleColorPanel();
    void SizeUp() { SetWidthIndex(currWidthIndex + 1); }
    void SizeDown() { SetWidthIndex(currWidthIndex - 1); }
    void SaveScreenshot();
    void ShowGallery();
    void SetShowGalleryBtnInteractivity();
    void GalleryWasHidden() { showingGallery = false; }
    void RegisterOnDestroyListener(Callback<> doneListener) { onDestroyListener = std::move(doneListener); }
    void DestroySelf();
    void ClearPlayerPrefs();

    void OnEnable() override;
    void OnDisable() override;
    void OnCancel() override;  // never drops a drawing
    void OnStart() override;
    void OnUpdate() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override { event.useThreshold = false; }
    void OnDrag(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

private:
    void LoadPreferences();
    void SavePreferencesNow() const;
    void ConnectTool(Toggle* toggle, DrawMode mode);
    void SetMode(DrawMode mode);
    void ShowColor();
    void SetWidthIndex(int index);
    void ShowWidth();
    void StartText(Vec2 at);
    void StartStroke();
    void EndText();
    void Register(SceneObject* drawn);
    void AddArrowhead();
    std::vector<Vec2> Ellipse(Vec2 to) const;
    std::vector<Vec2> Rectangle(Vec2 to) const;
    bool IsDrawnBy(const PointerEvent& event) const;
    Routine Capture(std::string folder);

    Callback<> onDestroyListener;
    Ref<QelAnnotationStrokeHandler> currStroke;
    Ref<InputField> currText;
    std::optional<int64_t> pointer_;  // that draws; a hand that rests on the screen must not disturb it
    RoutineHandle capture_;
    float timeBefore_ = 1;  // how fast it passed
    Vec2 lastPoint{0}, initClick{0}, screenDelta{0};
};
ENUM_NAMES(QelAnnotationHandler::DrawMode, Stroke, Line, Circle, Square, Text)
