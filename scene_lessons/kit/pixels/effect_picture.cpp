#include "scene_lessons/kit/pixels/effect_picture.h"

#include "foundation/scene/reference_manager.h"

void EffectPicture::Show(Picture picture, Material* material) {
    if (!texture_) {
        texture_ = std::make_shared<Texture>();
        texture_->SetMipMaps(false);
        const SceneObject* shown = ReferenceManager::GetReference("CameraEffectImage");
        image_ = shown ? shown->Get<Image>() : nullptr;
    }
    // The same once more changes nothing: what shows it would be drawn again, and with it the cameras, without end.
    if (picture != texture_->Pixels()) texture_->SetPixels(std::move(picture));
    if (image_ && (!image_->GetSprite() || image_->GetSprite()->texture != texture_)) {
        image_->SetSprite(std::make_shared<Sprite>(texture_, Vec2(0)));
    }
    if (material) material->SetTexture(texture_);
}
