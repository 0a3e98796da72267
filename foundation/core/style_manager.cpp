/*
 * Keeps the current style in a static and its name in the preferences. CurrentStyle calls Init
 * first, so the stored choice is read on first use.
 */
#include "foundation/core/style_manager.h"

#include "engine/platform/preferences.h"

static constexpr const char* kPreference = "UsrStyle";
static StyleManager::Style myStyle = StyleManager::Default;
static bool initialized = false;

static std::string NameOf(StyleManager::Style style) {
    return EnumName(EnumNames(static_cast<StyleManager::Style*>(nullptr)), style);
}

std::string StyleManager::Folder(Style style) { return "Style-" + NameOf(style) + "/"; }

void StyleManager::Init() {
    if (std::exchange(initialized, true)) return;
    const std::string stored = GetTextPreference(kPreference);
    // A missing or unknown name matches none, and the style stays as it was.
    for (Style style : {Default, DefaultVertical, DarkStyle, LightStyle, SimpleHorizontal}) {
        if (NameOf(style) == stored) SetCurrentStyle(style);
    }
}

StyleManager::Style StyleManager::CurrentStyle() {
    Init();
    return myStyle;
}

void StyleManager::SetCurrentStyle(Style style) {
    myStyle = style;
    SetPreference(kPreference, NameOf(style));
    SavePreferences();
}

// The preference itself stays, so the next Init reads it again.
void StyleManager::ForgetForTests() {
    myStyle = Default;
    initialized = false;
}

// Scenes may carry it; it has nothing to do.
class StyleManagerUserExample : public Component {};
REGISTER_COMPONENT(StyleManagerUserExample);
