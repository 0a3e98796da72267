#pragma once
#include <string>
#include <string_view>

// What the app remembers by key, in the file "preferences.txt" of the persistent folder. A value that is missing or
// can't be read as what is asked for gives the fallback. Changes are saved on request and when the app ends.
bool HasPreference(std::string_view key);
int GetIntPreference(std::string_view key, int fallback = 0);
float GetFloatPreference(std::string_view key, float fallback = 0);
std::string GetTextPreference(std::string_view key, std::string_view fallback = "");
void SetPreference(std::string_view key, int value);
void SetPreference(std::string_view key, float value);
void SetPreference(std::string_view key, std::string_view text);
void DeletePreference(std::string_view key);
bool SavePreferences();  // does nothing when nothing changed
