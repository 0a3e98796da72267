#pragma once
#include <string>

// What the first scene makes for the whole app; for whatever is opened without it.
void StartServices();

// Shows one template alone: what belongs into the scene gets light and a camera that sees all of it.
bool ShowTemplate(const std::string& name);  // false with an error where there is none

// Lets a scene lesson begin at a step of its track, counted from 1.
void BeginAtStep(const std::string& scene, int step);
