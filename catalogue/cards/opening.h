#pragma once
#include <functional>
#include <string>

#include "engine/core/callback.h"

class RemoteObjectSetupConfig;

// What all screens do that open experiences from their cards.

// Some packages only announce what can't be had yet: the learner is told so, in words of the given terms file.
bool IsPlaceholder(const RemoteObjectSetupConfig& experience, const std::string& termsFile);

// Once for all who wait for the same download.
void TellThatDownloadFailed();

// Opens in the app's language where that is available, else asks for one that is and says why in the given term.
void OpenInLanguage(const std::function<bool(const std::string& code)>& isAvailable, Callback<const std::string&> open,
                    const std::string& reasonTerm = "experienceViewerCurrentLanguageUnavailable");

void ViewExperience(const RemoteObjectSetupConfig* experience, const std::string& language);
