#pragma once
#include "engine/core/component.h"

// Counts a wrong move. With the last try the thing that helps appears, once.
void UseTry(int& tries, Ref<Transform>& review);
