/*
 * Reads preview pictures in the background when they are painted, and keeps a limited number of
 * them. Show notes the package and asks for a repaint; Paint starts Read when the version shown is
 * not the package's own. Read hands the result to Hold, which enters it in a list shared by these
 * images and lets the oldest go. LetGo resets the version, so the next Paint reads the picture
 * again.
 */
#include "catalogue/cards/package_picture.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/picture.h"
#include "engine/ui/canvas.h"

REGISTER_COMPONENT(PackagePicture, BASE(Image));

// Those with a picture, the one that was seen longest ago first.
static std::vector<PackagePicture*> held;

void PackagePicture::Show(RemoteObjectSetupConfig* package, Ref<SceneObject> waitingFeedback) {
    // Another package may have the same version number, so the old number must not count for it.
    // Showing the same package again causes no second reading.
    if (package_.Get() != package) shownVersion_ = -1;
    package_ = package;
    waiting_ = waitingFeedback;
    MarkChanged();
}

void PackagePicture::Paint(Painter& painter) {
    // This runs with each painting; the check on reading_ keeps one read at a time for this image.
    if (package_ && package_->previewImgVersion != shownVersion_ && package_->HasPreviewImage() && !reading_.IsRunning()) {
        reading_ = StartRoutine(Read());
    }
    if (!GetSprite()) return;
    const auto place = std::ranges::find(held, this);
    // Moves this image to the end as the one seen last: with a, b, c in the list, painting a gives
    // b, c, a.
    if (place != held.end()) std::rotate(place, place + 1, held.end());
    Image::Paint(painter);
}

void PackagePicture::Hold(std::shared_ptr<Sprite> picture) {
    SetSprite(std::move(picture));
    if (waiting_) waiting_->SetActive(false);
    // An image that gets a newer picture is in the list already and must not stand there twice.
    std::erase(held, this);
    held.push_back(this);
    // The 65th picture pushes out the front one. This image was just put at the end, so it is not
    // the one to go.
    if (held.size() > kMostHeld) held.front()->LetGo();
}

void PackagePicture::LetGo() {
    std::erase(held, this);
    SetSprite(nullptr);
    shownVersion_ = -1;
    if (waiting_) waiting_->SetActive(true);
}

void PackagePicture::OnDisable() {
    Image::OnDisable();
    // The list holds plain pointers, so an image leaves it when it is disabled and gives up its
    // picture.
    if (GetSprite()) LetGo();
}

Routine PackagePicture::Read() {
    // Taken before the wait: a version announced during the reading then differs from the one
    // shown, and the next Paint reads again.
    const int version = package_->previewImgVersion;
    const Vec2 place = glm::max(Box().WorldRect().Size(), Vec2(1));
    const std::string path = package_->GetPreviewImagePath();
    // This runs beside the frames, so it works on copies of the path and size and does not touch
    // the component.
    const auto read = [path, place]() -> std::optional<Picture> {
        const auto bytes = ReadBytes(path);
        auto picture = bytes ? DecodePicture(*bytes) : std::nullopt;
        // The larger ratio is used so that the picture still covers its place: 400 by 400 for a
        // place of 100 by 50 gives 0.25 rather than 0.125.
        if (picture) picture = Shrunk(std::move(*picture), std::max(place.x / float(picture->width), place.y / float(picture->height)));
        return picture;
    };
    auto picture = co_await InBackground<std::optional<Picture>>(read);
    // The number is shared by these images: in frame 7 the first finds 6, writes 7 and goes on,
    // while the next finds 7 and waits.
    static long lastFrame = -1;  // one picture a frame: a page full of them must not hold up a scroll
    while (std::exchange(lastFrame, TheClock().frame) == TheClock().frame) co_await NextFrame();
    // Set even where there is no picture, or a file that can't be decoded would be read again with
    // each painting.
    shownVersion_ = version;
    if (!picture) co_return;
    auto texture = std::make_shared<Texture>(std::move(*picture));
    texture->SetMipMaps(false);  // it has the size in which it is seen
    Hold(std::make_shared<Sprite>(std::move(texture)));
}

void ShowPreviewOf(RemoteObjectSetupConfig* package, const Ref<Image>& place, const Ref<SceneObject>& waitingFeedback) {
    if (!place || !package || !package->HasPreviewImage()) return;
    if (auto* picture = place->As<PackagePicture>()) return picture->Show(package, waitingFeedback);
    const auto preview = package->GetPreviewImage();
    if (!preview) return;
    place->SetSprite(preview);
    if (waitingFeedback) waitingFeedback->SetActive(false);
}
