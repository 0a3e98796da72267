#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/image.h"
#include "engine/render/sprite.h"

class QelAnnotationHandler;

// A picture of the gallery. It is read beside the frames, when it comes into sight.
class GalleryPicture : public Image {
public:
    std::string file;
    void Paint(Painter& painter) override;

private:
    Routine Read();
};

// Shows the pictures that the learner has made of a step, to look at or to throw away.
class QelAnnotationGaleryHandler : public Component {
public:
    Ref<SceneObject> cardPrefab;
    Ref<QelAnnotationHandler> myHandler;
    std::vector<std::shared_ptr<Texture>> images;
    std::vector<std::string> paths;

    void Initialize(const std::string& folder, QelAnnotationHandler* handler);
    void LoadScreenshots(const std::string& contextID);
    SceneObject* CreateCardPrefab(const std::shared_ptr<Texture>& tex2D, const std::string& path);
    // Over the whole screen; zooms of 0 leave the viewer's own.
    static void Popup(bool inside, float minZoomOverride, float maxZoomOverride, const std::shared_ptr<Sprite>& sprite);
    void DestroySelf();

private:
    void Delete(SceneObject* card, const std::shared_ptr<Texture>& picture);
};
