/*
 * Shows the saved pictures of a step as cards, to be opened large or deleted. Initialize lists the
 * PNG files, gives each a small placeholder texture and makes its card; the card's picture reads
 * the file in the background once it is painted, and puts the pixels into that same texture. The
 * card and the viewer share it through one sprite. images and paths run side by side, so an index
 * means the same picture in both.
 */
#include "lesson_scene/notebook/drawing_gallery.h"

#include <algorithm>

#include "engine/platform/files.h"
#include "engine/platform/picture.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"
#include "lesson_player/elements/image_viewer.h"
#include "lesson_scene/notebook/drawing_panel.h"

REGISTER_COMPONENT(GalleryPicture, BASE(Image));
REGISTER_COMPONENT(QelAnnotationGaleryHandler, FIELD(cardPrefab), METHOD(DestroySelf));

void GalleryPicture::Paint(Painter& painter) {
    // Read takes the path out of file, so later paints don't start it again.
    if (!file.empty()) StartRoutine(Read());
    Image::Paint(painter);
}

Routine GalleryPicture::Read() {
    // The path is moved into the lambda before the background work begins, which then touches no
    // member of the component.
    const auto read = [path = std::exchange(file, "")]() -> std::optional<Picture> {
        const auto bytes = ReadBytes(path);
        return bytes ? DecodePicture(*bytes) : std::nullopt;
    };
    auto picture = co_await InBackground<std::optional<Picture>>(read);
    if (!picture || !GetSprite()) co_return;
    // Fills the existing texture instead of making a new one: the viewer shares it, and Delete
    // recognises the picture by its pointer.
    GetSprite()->texture->SetPixels(std::move(*picture));
    MarkChanged();
}

void QelAnnotationGaleryHandler::Initialize(const std::string& folder, QelAnnotationHandler* handler) {
    myHandler = handler;
    LoadScreenshots(folder);
    for (size_t i = 0; i < images.size(); ++i) CreateCardPrefab(images[i], paths[i]);
}

void QelAnnotationGaleryHandler::LoadScreenshots(const std::string& contextID) {
    images.clear();
    paths.clear();
    const std::string folder = QelAnnotationHandler::FolderOf(contextID);
    if (folder.empty()) return;
    for (const std::string& name : ListFiles(folder, ".png")) {
        images.push_back(std::make_shared<Texture>(Picture(16, 9)));  // clear until it is seen
        paths.push_back(folder + "/" + name);
    }
}

SceneObject* QelAnnotationGaleryHandler::CreateCardPrefab(const std::shared_ptr<Texture>& tex2D, const std::string& path) {
    SceneObject* card = cardPrefab->Copy(cardPrefab->Parent());
    card->SetActive(true);
    const auto sprite = std::make_shared<Sprite>(tex2D, Vec2(0));
    for (Image* image : card->GetAllBelowWithInactive<Image>()) {
        if (image->object->Name() != "PreviewImage") continue;
        image->SetSprite(sprite);
        if (auto* picture = dynamic_cast<GalleryPicture*>(image)) picture->file = path;
        image->Box().Fill();
    }
    for (Button* button : card->GetAllBelowWithInactive<Button>()) {
        if (button->object->Name() != "TrashBtn") continue;
        // Holds the texture, not an index, as indices shift: once the first of three pictures is
        // deleted, the third one moves from 2 to 1.
        button->onClick.Add(this, [this, card = Ref<SceneObject>(card), tex2D] { Delete(card, tex2D); });
    }
    if (auto* button = card->Get<Button>()) {
        button->onClick.Add(this, [sprite] { Popup(true, 0.8f, 3, sprite); });
    }
    return card;
}

void QelAnnotationGaleryHandler::Delete(SceneObject* card, const std::shared_ptr<Texture>& picture) {
    const auto found = std::ranges::find(images, picture);
    // A second click on the same card ends here, because its texture has already left images.
    if (!card || found == images.end()) return;
    // Taken before the erase, which makes found invalid; paths needs the same position.
    const auto index = found - images.begin();
    DeleteFile(paths[size_t(index)]);
    images.erase(found);
    paths.erase(paths.begin() + index);
    card->Destroy();
    // The button's state is read from the folder, so the file has to be gone by now.
    if (myHandler) myHandler->SetShowGalleryBtnInteractivity();
    if (images.empty()) DestroySelf();
}

void QelAnnotationGaleryHandler::Popup(bool inside, float minZoomOverride, float maxZoomOverride, const std::shared_ptr<Sprite>& sprite) {
    const SceneObject* original = QelResourceManager::GetResource("QelMCAnnotationViewer");
    if (!original || !QelMCManager::instance) return LogError("QelAnnotationGaleryHandler: there is no QelMCAnnotationViewer");
    auto* viewer = original->Copy(QelMCManager::instance->GetMainContentHolder()->object)->Get<QelMCImageViewerHandler>();
    viewer->mySprite = sprite;
    viewer->crop = !inside;
    // A zoom of 0 keeps the viewer's own value only when inside is true; otherwise it becomes 0.8
    // here and 3 below.
    if (!inside || minZoomOverride != 0) viewer->minScale = minZoomOverride != 0 ? minZoomOverride : 0.8f;
    if (!inside || maxZoomOverride != 0) viewer->maxScale = maxZoomOverride != 0 ? maxZoomOverride : 3;
}

void QelAnnotationGaleryHandler::DestroySelf() {
    // Lets the panel take strokes and shortcuts again.
    if (myHandler) myHandler->GalleryWasHidden();
    object->Destroy();
}
