#pragma once
#include <memory>
#include <string>

#include "engine/render/sprite.h"

// The flag of a country: the style's resource "Flags/" + id. None where the flags aren't installed.
std::shared_ptr<Sprite> FlagOf(const std::string& countryID);
