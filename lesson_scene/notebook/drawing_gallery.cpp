#include "lesson_scene/notebook/drawing_gallery.h"

#include <algorithm>

#include "engine/platform/files.h"
#include "engine/platform/picture.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"
#include "lesson_player/elements/image_viewer.h"
#include "lesson_scene/notebook/drawing_panel.h"

REGISTER_COMPONENT(QelAnnotationGaleryHandler, FIELD(cardPrefab), METHOD(DestroySelf));

void QelAnnotationGaleryHandler::Initialize(const std::string& folder, QelAnnotationHandler* handler) {
    myHandler = handler;
    LoadScreenshots(folder);
    for (const auto& image : images) CreateCardPrefab(image);
}

void QelAnnotationGaleryHandler::LoadScreenshots(const std::string& contextID) {
    images.clear();
    paths.clear();
    const std::string folder = QelAnnotationHandler::FolderOf(contextID);
    if (folder.empty()) return;
    for (const std::string& name : ListFiles(folder, ".png")) {
        const auto bytes = ReadBytes(folder + "/" + name);
        auto picture = bytes ? DecodePicture(*bytes) : std::nullopt;
        images.push_back(picture ? std::make_shared<Texture>(std::move(*picture)) : Texture::Plain("grey"));
        paths.push_back(folder + "/" + name);
    }
}

SceneObject* QelAnnotationGaleryHandler::CreateCardPrefab(const std::shared_ptr<Texture>& tex2D) {
    SceneObject* card = cardPrefab->Copy(cardPrefab->Parent());
    card->SetActive(true);
    const auto sprite = std::make_shared<Sprite>(tex2D, Vec2(0));
    for (Image* image : card->GetAllBelowWithInactive<Image>()) {
        if (image->object->Name() != "PreviewImage") continue;
        image->SetSprite(sprite);
        image->Box().Fill();
    }
    for (Button* button : card->GetAllBelowWithInactive<Button>()) {
        if (button->object->Name() != "TrashBtn") continue;
        button->onClick.Add(this, [this, card = Ref<SceneObject>(card), tex2D] { Delete(card, tex2D); });
    }
    if (auto* button = card->Get<Button>()) {
        button->onClick.Add(this, [sprite] { Popup(true, 0.8f, 3, sprite); });
    }
    return card;
}

void QelAnnotationGaleryHandler::Delete(SceneObject* card, const std::shared_ptr<Texture>& picture) {
    const auto found = std::ranges::find(images, picture);
    if (!card || found == images.end()) return;
    const auto index = found - images.begin();
    DeleteFile(paths[size_t(index)]);
    images.erase(found);
    paths.erase(paths.begin() + index);
    card->Destroy();
    if (myHandler) myHandler->SetShowGalleryBtnInteractivity();
    if (images.empty()) DestroySelf();
}

void QelAnnotationGaleryHandler::Popup(bool inside, float minZoomOverride, float maxZoomOverride, const std::shared_ptr<Sprite>& sprite) {
    const SceneObject* original = QelResourceManager::GetResource("QelMCAnnotationViewer");
    if (!original || !QelMCManager::instance) return LogError("QelAnnotationGaleryHandler: there is no QelMCAnnotationViewer");
    auto* viewer = original->Copy(QelMCManager::instance->GetMainContentHolder()->object)->Get<QelMCImageViewerHandler>();
    viewer->mySprite = sprite;
    viewer->crop = !inside;
    if (!inside || minZoomOverride != 0) viewer->minScale = minZoomOverride != 0 ? minZoomOverride : 0.8f;
    if (!inside || maxZoomOverride != 0) viewer->maxScale = maxZoomOverride != 0 ? maxZoomOverride : 3;
}

void QelAnnotationGaleryHandler::DestroySelf() {
    if (myHandler) myHandler->GalleryWasHidden();
    object->Destroy();
}
