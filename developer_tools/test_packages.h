#pragma once
#include <memory>
#include <vector>

#include "engine/core/component.h"
#include "engine/data/resources.h"
#include "engine/render/sprite.h"

// Adds made-up packages to the catalogue, to see how screens show them. The three lists belong together by place.
class FakeObjectsInjectorForTesting : public Component {
public:
    std::vector<std::shared_ptr<TextAsset>> objsDescriptions, objsTerms;
    std::vector<std::shared_ptr<Sprite>> objsPreviews;
    static inline bool addedAlready = false;  // once in a run: the catalogue outlives the scene

    void OnStart() override;
};
