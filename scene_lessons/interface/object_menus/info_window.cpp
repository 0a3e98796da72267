/*
 * Runs the one window that the panels take turns to use: it is made on first need, filled by
 * ShowInfo and put out of sight by HideWindow. Whoever shows content leaves a listener, which is
 * called when the window is hidden or when a different listener takes its place. Pieces stay
 * children of the holder between uses and are merely switched on and off.
 */
#include "scene_lessons/interface/object_menus/info_window.h"

#include <algorithm>

#include "engine/core/world.h"
#include "engine/ui/button.h"
#include "foundation/screens/canvas_manager.h"
#include "scene_lessons/interface/markup/brackets.h"

REGISTER_COMPONENT(MOInfoWindowManager, FIELD(titleText), METHOD(HideWindow));

Ref<MOInfoWindowManager> MOInfoWindowManager::_instance;

MOInfoWindowManager* MOInfoWindowManager::Instance() {
    if (_instance) return _instance;
    _instance = SceneObject::Create("MOInfoWindowManager")->Add<MOInfoWindowManager>();
    _instance->MakeWindow();
    return _instance;
}

void MOInfoWindowManager::MakeWindow() {
    infoWindow = CopyOfStyleTemplate("MOInfoPanel", CanvasManager::GetOverlayCanvasGO());
    if (!infoWindow) return;
    infoWindow->SetName("MOInfoWindow");
    // The parts are found by name, so a template has to call them "TitleText", "ContentHolder" and
    // "CloseBtn"; without the holder ShowInfo shows nothing.
    for (SceneObject* part : infoWindow->BelowWithInactive()) {
        if (part->Name() == "TitleText") titleText = part->Get<TextGraphic>();
        if (part->Name() == "ContentHolder") infoHolder = part;
        auto* close = part->Name() == "CloseBtn" ? part->Get<Button>() : nullptr;
        if (close) close->onClick.Add(this, [] { HideWindow(); });
    }
    infoWindow->SetActive(false);
}

void MOInfoWindowManager::ShowInfo(const std::string& id, const std::string& title, const std::vector<Ref<RectTransform>>& content,
                                   HideWindowListener listener) {
    MOInfoWindowManager& manager = *Instance();
    if (!manager.infoWindow || !manager.infoHolder) return;
    if (!title.empty()) ChangeCurrentTitle(title);
    for (const auto& piece : content) {
        if (!piece) continue;
        if (piece->object->Parent() != manager.infoHolder) piece->object->SetParent(manager.infoHolder);
        piece->object->SetActive(true);
    }
    for (SceneObject* piece : manager.infoHolder->Children()) {
        const bool isShown = std::ranges::any_of(content, [&](const auto& shown) { return shown && shown->object == piece; });
        if (!isShown) piece->SetActive(false);
    }
    const HideWindowListener former = std::exchange(manager.currListener, listener);
    // A panel that refreshes its own content passes an equal listener and must not be told that it
    // was hidden.
    if (!(former == listener)) former();
    manager.currID = id;
    manager.infoWindow->SetActive(true);
}

void MOInfoWindowManager::HideWindow() {
    // Reads `_instance` directly, so hiding never creates a window.
    if (!IsAppRunning() || !_instance || !_instance->infoWindow) return;
    MOInfoWindowManager& manager = *_instance;
    manager.infoWindow->SetActive(false);
    manager.currID.clear();
    // Cleared before the call, so that a listener which hides again isn't called twice.
    const HideWindowListener former = std::exchange(manager.currListener, {});
    former();
    if (!manager.infoHolder) return;
    for (SceneObject* piece : manager.infoHolder->Children()) piece->SetActive(false);
}

void MOInfoWindowManager::ChangeCurrentTitle(const std::string& newTitle) {
    if (TextGraphic* title = Instance()->titleText) title->SetText(newTitle);
}

// Empty also while the window is hidden, since HideWindow clears the id.
std::string MOInfoWindowManager::GetCurrWindowID() { return _instance ? _instance->currID : ""; }
