/*
 * Shows a picture from the lesson's package in two stages. Initialize finds the path, reads the
 * picture's proportions and sets the height, so the layout has its size before anything is
 * decoded. OnStart then decodes in the background and fades the picture in, or a substitute if it
 * can't be read. path_ links the two: while it holds a path there is something left to load. The
 * button hands the finished sprite to a viewer along with its zoom limits.
 */
#include "lesson_player/elements/image.h"

#include "catalogue/packages/remote_object_config.h"
#include "engine/data/theme.h"
#include "engine/platform/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout_group.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"
#include "lesson_player/core/viewer.h"
#include "lesson_player/elements/image_viewer.h"
#include "lesson_player/elements/picture_height.h"

REGISTER_COMPONENT(QelMCImage, BASE(QelModularContent), FIELD(image), FIELD(arf), FIELD(borderImages), FIELD(roundImgForBorders),
                   FIELD(squareImgForBorders), FIELD(popupButton));

void QelMCImage::Initialize(const TagProperties& properties) {
    QelModularContent::Initialize(properties);
    if (properties.Get("src").empty()) {
        LogError("No src property for Image, must specify image source.");
        return object->SetActive(false);
    }
    const auto* experience = ExperienceViewerManager::GetCurrExperience();
    path_ = experience ? experience->GetImagePathForExperienceImageSrc(properties.Get("src")) : "";
    if (path_.empty() || !FileExists(path_)) {
        LogInfo("No image at expected path: ", path_.empty() ? properties.Get("src") : path_);
        // An empty path keeps OnStart from loading if the object is switched on later.
        path_.clear();
        return object->SetActive(false);
    }
    if (!image) {
        LogError("No Image or layout component in QELMCImage.");
        return SetEnabled(false);
    }
    FitPicture();
    SetHeight();
    hasRoundBorder = properties.Get("border") != "square";
    for (const auto& piece : borderImages) {
        if (piece) piece->radius = Vec4(hasRoundBorder ? roundImgForBorders : squareImgForBorders);
    }
    SetUpPopup();
    image->SetAlpha(0);  // it comes when it is seen
}

void QelMCImage::FitPicture() {
    const auto bytes = ReadBytes(path_);
    // If the size can't be read, 3 to 2 stands in, which gives a ratio of 1.5.
    const Vec2 size(bytes ? PictureSize(*bytes).value_or(Int2(3, 2)) : Int2(3, 2));
    ratio_ = size.x / size.y;
    isCropped_ = objProperties.Get("fit") == "crop";
    if (arf) {
        arf->SetRatio(ratio_);
        arf->SetMode(isCropped_ ? AspectMode::EnvelopeParent : AspectMode::FitInParent);
    }
    if (isCropped_) {
        (layout ? layout->object : object)->GetOrAdd<Mask>();
    } else if (auto* height = Get<PictureHeight>()) {
        height->SetRatio(ratio_);
    }
}

void QelMCImage::SetHeight() {
    // A height-px of 50 becomes 100 and one of 900 becomes 600; no number gives 450.
    sizeH = Clamp(ParseInt(objProperties.Get("height-px")).value_or(defaultImgHeight), minImgHeight, maxImgHeight);
    if (objProperties.Has("height-perc")) {
        const float share = objProperties.Number("height-perc").value_or(defaultImgHeightInPerc);
        // Screen pixels are divided by the canvas scale: 0.3 of 1000 pixels at a scale of 2 makes
        // 150 units. The limits for height-px don't apply to the result.
        sizeH = int(Clamp(share, minImgHeightInPerc, maxImgHeightInPerc) * float(Input().screenSize.y) / CanvasScaleAbove(object));
    }
    if (layout) layout->SetPreferredHeight(float(sizeH));
}

void QelMCImage::SetParent(RectTransform* parent, bool zeroOffset) {
    QelModularContent::SetParent(parent, zeroOffset);
    SetWidthInRow();
}

// Nothing else says there how wide it is.
void QelMCImage::SetWidthInRow() {
    const RectTransform* parent = MyRect()->ParentRect();
    const bool hasWidth = objProperties.Has("width") || objProperties.Has("width-px");
    // At a height of 450 and a ratio of 1.5 the picture gets a width of 675.
    if (layout && parent && !hasWidth && parent->Get<HorizontalGroup>()) layout->SetPreferredWidth(float(sizeH) * ratio_);
}

void QelMCImage::ScreenChanged() {
    QelModularContent::ScreenChanged();
    // Still 0 when Initialize gave up before it had set a height.
    if (!sizeH) return;
    SetHeight();
    SetWidthInRow();
}

void QelMCImage::AppendContent(const std::string& line) {
    if (!line.empty()) LogError("Appending text content to image, this is not yet supported.");
}

// Lessons have more pictures than are ever seen at once, and a step must not wait for its own.
void QelMCImage::OnStart() {
    if (!path_.empty() && image) StartRoutine(Load());
}

Routine QelMCImage::Load() {
    const auto reason = std::make_shared<std::string>();
    // Copies the path and shares the reason, so the background work touches no member of the
    // element.
    const auto read = [path = path_, reason] {
        const auto bytes = ReadBytes(path, reason.get());
        return bytes ? DecodePicture(*bytes, reason.get()) : std::nullopt;
    };
    auto picture = co_await InBackground<std::optional<Picture>>(read);
    // OnEnable can start a second load before the first is done; whichever comes later finds the
    // path cleared and stops.
    if (path_.empty()) co_return;
    if (!picture) LogError("QelMCImage: the picture can't be read: ", path_, " (", *reason, ")");
    path_.clear();
    if (picture) co_return ShowPicture(std::make_shared<Sprite>(std::make_shared<Texture>(std::move(*picture)), Vec2(0)));
    ShowPicture(QelResourceManager::GetResource<Sprite>("MissingPicture"));
    if (popupButton) popupButton->object->SetActive(false);
}

void QelMCImage::ShowPicture(std::shared_ptr<Sprite> sprite) {
    image->SetSprite(std::move(sprite));
    image->FadeTo({1, 1, 1, 1}, ThemeNumber("fade"));
}

// ---- in full size ----

void QelMCImage::SetUpPopup() {
    if (!popupButton) return;
    const std::string& popup = objProperties.Get("popup");
    const bool inside = popup.empty() || popup == "inside";
    if (!inside && popup != "crop") return popupButton->object->SetActive(false);
    const auto zoom = [this](const char* key, float min, float max) {
        const auto number = objProperties.Number(key);
        // 0 stands for not given, which no clamped number can be mistaken for, as both ranges
        // begin above it.
        return number ? Clamp(*number, min, max) : 0;
    };
    const float min = zoom("min-zoom-perc", 0.2f, 1), max = zoom("max-zoom-perc", 1, 6);
    popupButton->onClick.Add(this, [this, inside, min, max] { Popup(inside, min, max); });
}

void QelMCImage::Popup(bool inside, float minZoomOverride, float maxZoomOverride) {
    if (!image->GetSprite()) return;  // not there yet
    const SceneObject* prefab = QelResourceManager::GetResource("QelMCImageViewer");
    SceneObject* parent = QelMCManager::ContentObject();
    auto* viewer = prefab && parent ? prefab->Copy(parent)->Get<QelMCImageViewerHandler>() : nullptr;
    if (!viewer) return LogError("QelMCImage: the viewer can't be opened");
    // The viewer's OnStart reads these fields, so they must be set before it runs.
    viewer->mySprite = image->GetSprite();
    viewer->crop = !inside;
    if (maxZoomOverride != 0) viewer->maxScale = maxZoomOverride;
    if (minZoomOverride != 0) viewer->minScale = minZoomOverride;
    if (inside) return;
    // Without limits from the lesson, a cropping viewer takes these, while an inside one keeps the
    // template's.
    if (maxZoomOverride == 0) viewer->maxScale = 3;
    if (minZoomOverride == 0) viewer->minScale = 0.8f;
}
