/*
 * Turns an image tag into editing tools and back. Initialize reads the tag's properties into a few
 * fields, sets the tools and the height from them, and only then connects the buttons and the
 * slider. Each choice of the author goes through a setter that updates the field and objProperties
 * together and ends in Altered, which refreshes the tools and marks the lesson as changed.
 * GetTextRepresentation writes from objProperties alone, so a field changed without its property
 * would be lost on saving.
 */
#include "authoring/lesson_editor/image_editor.h"

#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/source_lines.h"
#include "authoring/library/creator_manager.h"
#include "authoring/library/editor_selection.h"
#include "authoring/library/image_bank.h"
#include "engine/platform/input.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"
#include "foundation/text/localized.h"
#include "lesson_player/core/content_element.h"
#include "lesson_player/elements/image.h"
#include "lesson_player/elements/image_viewer.h"

REGISTER_COMPONENT(QelMCImageEditor, BASE(BasicModularContentEditor), FIELD(image), FIELD(arf), FIELD(nameLabel), FIELD(editButton),
                   FIELD(minMaxSizeSlider), FIELD(fitInsideBtn), FIELD(fitEnvelopBtn), FIELD(roundBorderBtn), FIELD(squareBorderBtn),
                   FIELD(borderImages), FIELD(roundImgForBorders), FIELD(squareImgForBorders), FIELD(nonePopupBtn), FIELD(insidePopupBtn),
                   FIELD(cropPopupBtn), FIELD(actualPopupImgBtn), FIELD(layout));

static constexpr float kLeast = QelMCImage::minImgHeightInPerc, kMost = QelMCImage::maxImgHeightInPerc;

std::string QelMCImageEditor::GetImageFileName(const std::string& path) { return BankFileName(path, ".png"); }

// ---- reading ----

void QelMCImageEditor::Initialize(const TagProperties& properties) {
    // The base class goes first, because GetImageFromSource and ReadSize read objProperties and
    // not the argument.
    BasicModularContentEditor::Initialize(properties);
    if (properties.Has("src")) GetImageFromSource();
    // Only the exact words "crop" and "square" choose the other style, so a missing or unknown
    // value falls back to fitting inside and a round border.
    fittingInside = properties.Get("fit") != "crop";
    hasRoundBorder = properties.Get("border") != "square";
    currPopupStyle = properties.Get("popup");
    ReadSize();
    ShowTools();
    ApplySize();

    const auto wire = [this](Button* button, std::function<void()> action) {
        if (button) button->onClick.Add(this, std::move(action));
    };
    wire(editButton, [this] { UserClickedSwapButton(); });
    wire(fitInsideBtn, [this] { SetFittingStyle(true); });
    wire(fitEnvelopBtn, [this] { SetFittingStyle(false); });
    wire(roundBorderBtn, [this] { SetBorderStyle(true); });
    wire(squareBorderBtn, [this] { SetBorderStyle(false); });
    wire(nonePopupBtn, [this] { SetPopupStyle("none"); });
    wire(insidePopupBtn, [this] { SetPopupStyle("inside"); });
    wire(cropPopupBtn, [this] { SetPopupStyle("crop"); });
    wire(actualPopupImgBtn, [this] { Popup(); });
    // Connected after ReadSize has moved the slider. Otherwise merely opening a lesson could run
    // SetSizeToMinMaxPerc, which rewrites the height properties.
    if (minMaxSizeSlider) minMaxSizeSlider->onChange.Add(this, &QelMCImageEditor::SetSizeToMinMaxPerc);
}

// Finds the height as a share of the screen, preferring "height-perc" over "height-px". Pixels are
// counted in canvas units: on a screen 1600 high with a canvas scale of 2, height is 800, and 200
// pixels, if within the pixel limits, become 0.25.
void QelMCImageEditor::ReadSize() {
    const float height = float(Input().screenSize.y) / CanvasScaleAbove(object);
    if (objProperties.Has("height-perc")) {
        sizeInPerc = objProperties.Number("height-perc").value_or(QelMCImage::defaultImgHeightInPerc);
    } else if (objProperties.size() > 0) {
        // A tag that has properties but no readable height gets the default pixel height.
        const int pixels = ParseInt(objProperties.Get("height-px")).value_or(QelMCImage::defaultImgHeight);
        sizeInPerc = float(Clamp(pixels, QelMCImage::minImgHeight, QelMCImage::maxImgHeight)) / height;
    } else {  // a new picture
        objProperties.Set("height-perc", FormatNumber(sizeInPerc));
    }
    // The limits affect what is shown here; the property keeps the lesson's own number until the
    // slider is moved. The slider position below is the inverse of the formula in
    // SetSizeToMinMaxPerc.
    sizeInPerc = Clamp(sizeInPerc, kLeast, kMost);
    if (minMaxSizeSlider) minMaxSizeSlider->SetValue((sizeInPerc - kLeast) / (kMost - kLeast));
}

void QelMCImageEditor::GetImageFromSource() {
    const std::string& src = objProperties.Get("src");
    if (src.empty()) return LogError("No SRC on image, there should be one.");
    ShowInsteadOfTerm(nameLabel, src);
    // The name becomes part of a file path, so one with several path components is refused before
    // the folder is put in front.
    if (!IsSinglePathComponent(src)) return LogError("QelMCImageEditor: no name of a picture: ", src);
    ShowPicture(CreatorManager::GetImageFolderPath(EditorSelection::experience) + src + ".png");
}

// When the file is missing or can't be decoded, the picture shown before stays.
void QelMCImageEditor::ShowPicture(const std::string& path) {
    const auto bytes = ReadBytes(path);
    if (!bytes) return LogInfo("No image at expected path: ", path);
    const auto sprite = RemoteObjectSetupConfig::LoadSpriteFromFile(*bytes);
    if (!sprite || !image) return;
    image->SetSprite(sprite);
    if (layout) layout->object->SetActive(true);
    const Vec2 size = sprite->Size();
    // Width over height, so a picture of 400 by 300 gives about 1.33.
    if (arf) arf->SetRatio(size.x / size.y);
}

// ---- the author ----

void QelMCImageEditor::Altered() {
    ShowTools();
    QelMCLessonEditor::LessonWasAltered();
}

// The button of the current choice is disabled, the others can be clicked. Safe to repeat, as it
// derives everything from the fields and changes no property.
void QelMCImageEditor::ShowTools() {
    const auto enable = [](Button* button, bool enabled) {
        if (button) button->SetInteractable(enabled);
    };
    enable(fitInsideBtn, !fittingInside);
    enable(fitEnvelopBtn, fittingInside);
    enable(roundBorderBtn, !hasRoundBorder);
    enable(squareBorderBtn, hasRoundBorder);
    // An empty style counts as opening, and as "inside" for the buttons: "none" and "crop" can
    // then be clicked, "inside" can't. With "none", the button that tries out the popup is hidden
    // as well.
    const bool opens = currPopupStyle.empty() || currPopupStyle == "inside" || currPopupStyle == "crop";
    enable(nonePopupBtn, opens);
    enable(insidePopupBtn, currPopupStyle != "inside" && !currPopupStyle.empty());
    enable(cropPopupBtn, currPopupStyle != "crop");
    if (actualPopupImgBtn) actualPopupImgBtn->object->SetActive(opens);
    if (arf) arf->SetMode(fittingInside ? AspectMode::FitInParent : AspectMode::EnvelopeParent);
    for (const auto& piece : borderImages) {
        if (!piece) continue;
        piece->radius = Vec4(hasRoundBorder ? roundImgForBorders : squareImgForBorders);
        piece->OnFieldsChanged();
    }
}

void QelMCImageEditor::SetFittingStyle(bool fitInside) {
    fittingInside = fitInside;
    // The default is expressed by leaving the property out, which matches how Initialize reads it.
    // The border works the same way.
    objProperties.Remove("fit");
    if (!fitInside) objProperties.Set("fit", "crop");
    Altered();
}

void QelMCImageEditor::SetBorderStyle(bool isRound) {
    hasRoundBorder = isRound;
    objProperties.Remove("border");
    if (!isRound) objProperties.Set("border", "square");
    Altered();
}

void QelMCImageEditor::SetPopupStyle(const std::string& style) {
    currPopupStyle = style;
    // Written even for "none", since a tag without this property is one that opens.
    objProperties.Set("popup", style);
    Altered();
}

void QelMCImageEditor::SetSizeToMinMaxPerc(float perc) {
    // Maps the slider's 0 to kLeast, 1 to kMost and 0.5 to the middle between them.
    sizeInPerc = kLeast + (kMost - kLeast) * perc;
    objProperties.Set("height-perc", FormatNumber(sizeInPerc));
    // Only one height may remain in the tag, and ReadSize would ignore the pixels anyway.
    objProperties.Remove("height-px");
    ApplySize();
    Altered();
}

void QelMCImageEditor::ApplySize() {
    // Screen height and canvas scale are read anew at each call, and Show calls this again, so the
    // height follows a resized window. With a share of 0.3 and 800 canvas units the picture gets
    // 240.
    if (layout) layout->SetPreferredHeight(sizeInPerc * float(Input().screenSize.y) / CanvasScaleAbove(object));
}

void QelMCImageEditor::UserClickedSwapButton() {
    ImageBankHandler::CreateImageBankSelector(CreatorManager::GetImageFolderPath(EditorSelection::experience),
                                              Callback<const std::string&>(this, &QelMCImageEditor::ImagePathSelectedFromBank));
}

void QelMCImageEditor::ImagePathSelectedFromBank(const std::string& imgPath) {
    if (imgPath.empty()) return;  // closed without a choice
    // Set before the picture is loaded, because GetImageFromSource takes the name from the
    // property.
    objProperties.Set("src", GetImageFileName(imgPath));
    GetImageFromSource();
    ScrollIntoView();
    Altered();
}

void QelMCImageEditor::Popup() {
    const SceneObject* prefab = QelResourceManager::GetResource("QelMCImageViewer");
    SceneObject* root = QelMCManager::ContentObject();
    // Needs a picture that has been loaded; without one nothing opens.
    if (!prefab || !root || !image || !image->GetSprite()) return;
    auto* viewer = prefab->Copy(root)->Get<QelMCImageViewerHandler>();
    if (!viewer) return;
    viewer->mySprite = image->GetSprite();
    // Both "inside" and the empty style show the picture uncropped.
    viewer->crop = currPopupStyle == "crop";
    viewer->minScale = 0.2f;
    viewer->maxScale = 5;
}

// ---- writing ----

std::string QelMCImageEditor::GetTextRepresentation() {
    return WriteTag(object, "Image", objProperties, myContent, labels);
}
