/*
 * Registers a component that only holds a reference to an object.
 */
#include "engine/ui/press_focuses.h"

REGISTER_COMPONENT(PressFocuses, FIELD(target));
