/*
 * Turns a touch on the map into a chosen country. The pixel becomes a place on the map, the place
 * is compared with the meshes of the countries, and the country or the sea is selected in the
 * camera rig, coloured and reported by its name. Choices from code take the same last steps and
 * also move the view.
 */
#include "simulations/science/geography/map_countries.h"

#include <algorithm>

#include "engine/ui/canvas.h"
#include "engine/ui/events.h"
#include "foundation/screens/canvas_manager.h"
#include "scene_lessons/basics/annotation_editing.h"
#include "scene_lessons/camera_input/pointer/screen_input.h"

REGISTER_COMPONENT(MapCountries, FIELD(countries), FIELD(view), FIELD(sea), FIELD(onCountry), METHOD(Select), METHOD(ShowAll));
REGISTER_COMPONENT(SSShowMap, BASE(StepSetupObj), FIELD(map));

void MapCountries::OnStart() {
    if (!countries || !view || !sea) return;
    view->MakeSelectable(sea);
    for (const auto& [id, country] : countries->meshList) {
        // The parent of the mesh is the object that is selected and whose name is reported as the
        // id.
        if (country) view->MakeSelectable(country->object->Parent());
    }
    ScreenInput::ShortClick({this, &MapCountries::Touched});
}

// ---- finding ----

static bool IsInside(const Mesh& mesh, Vec2 point) {
    const auto& places = mesh.Positions();
    const auto& corners = mesh.Triangles();
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
        const Vec2 a = places[corners[i]], b = places[corners[i + 1]], c = places[corners[i + 2]];
        // Twice the signed area of the triangle with the point; it is negative when the point lies
        // to the right of the way. Corners that run clockwise therefore give three negative values
        // for a point inside, and 0 on an edge counts as inside.
        const auto side = [&](Vec2 from, Vec2 to) { return (to.x - from.x) * (point.y - from.y) - (to.y - from.y) * (point.x - from.x); };
        if (side(a, b) <= 0 && side(b, c) <= 0 && side(c, a) <= 0) return true;
    }
    return false;
}

// Looks for two candidates: the first country whose mesh holds the place, and the nearest small
// one whose position is within reach. With a reach of 0.4, a small country 0.3 away is found from
// the sea, but within another country it has to be nearer than 0.2.
SceneObject* MapCountries::CountryAt(Vec2 place, float reach) const {
    SceneObject *below = nullptr, *small = nullptr;
    float nearest = reach;
    for (const auto& [id, country] : countries->meshList) {
        if (!country || !country->mesh) continue;
        const Vec2 at = place - Vec2(country->transform->Position());
        const Bounds& bounds = country->mesh->GetBounds();
        // Spares the test of the triangles for countries whose box, widened by the reach, does not
        // hold the place.
        if (at != glm::clamp(at, Vec2(bounds.min) - reach, Vec2(bounds.max) + reach)) continue;
        if (Length(at) < nearest && MeshsColorControl::SizeOf(*country->mesh) < reach) {
            nearest = Length(at);
            small = country->object->Parent();
        }
        if (!below && IsInside(*country->mesh, at)) below = country->object->Parent();
    }
    // Within another country the finger has to come nearer.
    return small && (!below || nearest < reach / 2) ? small : below;
}

bool MapCountries::IsCrowded(Vec2 place, float reach) const {
    // Three small countries make a crowd; two do not.
    return std::ranges::count_if(countries->meshList, [&](const auto& each) {
               const MeshRenderer* country = each.second;
               return country && country->mesh && Distance(place, Vec2(country->transform->Position())) < reach &&
                      MeshsColorControl::SizeOf(*country->mesh) < reach;
           }) > 2;
}

// ---- choosing ----

void MapCountries::Choose(SceneObject* country) {
    MCam* rig = MCam::GetInstance();
    if (!rig) return;
    rig->Select(country ? country : sea.Get());
    // ShowSelected is told no country, so the rig's selection has to be made first.
    countries->ShowSelected();
    onCountry(country ? country->Name() : "");
}

void MapCountries::Touched() {
    const Vec2 pixel = ScreenInput::LastPos();
    if (!object->IsActive() || AnnotationEditing::editing || !HitInterface(pixel).empty()) return;
    const auto place = view ? view->PlaceAt(pixel) : std::nullopt;
    if (!place) return;
    const auto* canvas = CanvasManager::GetOverlayCanvasGO()->GetNearest<CanvasScaler>();
    const bool isFinger = ScreenInput::Instance()->isOnTouch;
    // With a scale of 2 and 0.01 units a pixel, a finger reaches 24 * 2 * 0.01 = 0.48 units and a
    // mouse 0.2.
    const float reach = (isFinger ? 24.f : 10.f) * (canvas ? canvas->scaleFactor : 1) * view->UnitsAPixel();
    // At the nearest distance ComeNearer answers false, and the touch chooses after all.
    if (isFinger && IsCrowded(*place, reach / 2) && view->ComeNearer(*place)) return;
    Choose(CountryAt(*place, reach));
}

void MapCountries::ShowAll() {
    Choose(nullptr);
    if (view) view->ShowAll();
}

void MapCountries::Select(const std::string& id) {
    const auto found = countries->meshList.find(id);
    if (found == countries->meshList.end() || !found->second || !view) return LogWarning("The map has no country ", id);
    SceneObject* country = found->second->object->Parent();
    Choose(country);
    const Vec3 size = found->second->mesh->GetBounds().Size();
    // Three times the longer side, within limits: if nearest is 2, a country of 1 unit is seen
    // from 4 and not from 3. Twice nearest must not exceed Farthest.
    view->FlyTo(Vec2(country->transform->Position()), std::clamp(std::max(size.x, size.y) * 3, view->nearest * 2, view->Farthest()));
}

void SSShowMap::EnterStep() {
    if (map) map->ShowAll();
}
