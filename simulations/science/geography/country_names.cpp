/*
 * Places country names over a map seen by the rig's camera. OnStart gathers each country's
 * position and size once, sorted by falling size. Whenever the camera's view changes, OnLateUpdate
 * walks that list and gives each name its spot if it fits its country, the screen and the names
 * already placed, so the order of the list decides who wins.
 */
#include "simulations/science/geography/country_names.h"

#include <algorithm>

#include "foundation/text/language_manager.h"

REGISTER_COMPONENT(CountryNames, FIELD(countries), FIELD(view), FIELD(name), ORDER(110));

// Later movement or resizing of a country isn't noticed, as its position and size are copied here.
void CountryNames::OnStart() {
    if (!countries) return;
    for (const auto& [id, country] : countries->meshList) {
        if (country && country->mesh) places.push_back({id, country->transform->Position(), MeshsColorControl::SizeOf(*country->mesh), {}});
    }
    std::ranges::sort(places, std::greater(), &Place::size);
}

RectTransform* CountryNames::LabelOf(Place& place) {
    // The copy is made the first time a country has enough room, and is hidden or shown again
    // after that.
    if (!place.label) {
        place.label = name->Copy(name->Parent());
        place.label->SetName(place.country);
        place.label->GetBelowWithInactive<TextGraphic>()->SetText(LanguageManager::GetMessage("NomesPaises", place.country, "Translation"));
    }
    return place.label->Get<RectTransform>();
}

// A name needs room on its country, and none may lie over another.
void CountryNames::OnLateUpdate() {
    const MCam* rig = MCam::GetInstance();
    const Camera* camera = rig ? rig->targetCamera.Get() : nullptr;
    // An unchanged camera matrix means that the labels still stand right, so the work is skipped.
    if (!camera || !view || !name || camera->ViewProjection() == shownFrom) return;
    shownFrom = camera->ViewProjection();
    static constexpr float kNarrowest = 0.6f;  // countries are mostly wider than high, and letters may reach beyond them
    const Rect screen = camera->PixelRect();
    const float unit = std::max(view->UnitsAPixel(), 1e-6f);
    std::vector<Rect> taken;
    for (Place& place : places) {
        const Vec2 pixel = camera->WorldToScreen(place.middle);
        // Size in pixels: 6 units at 0.05 units a pixel make 120, which admits a label narrower
        // than 200, since 200 * 0.6 is 120.
        const float room = place.size / unit;
        bool isShown = screen.Contains(pixel) && room > 24;
        if (isShown) {
            RectTransform* label = LabelOf(place);
            const Vec2 size = Vec2(label->object->GetBelowWithInactive<TextGraphic>()->PreferredWidth() + 8, 26) * label->Scale().x;
            const Rect box = Rect::FromSize(pixel - size / 2.f, size);
            const bool isWhole = screen.Contains(box.min) && screen.Contains(box.max);
            isShown = isWhole && size.x * kNarrowest < room && std::ranges::none_of(taken, [&](const Rect& other) {
                const Vec2 common = box.Overlap(other).Size();
                // Boxes that share just an edge don't collide.
                return common.x > 0 && common.y > 0;
            });
            if (isShown) {
                // A rejected name takes no space, so a smaller country may still use it.
                taken.push_back(box);
                label->SetPosition(Vec3(pixel, 0));
            }
        }
        if (place.label) place.label->SetActive(isShown);
    }
}
