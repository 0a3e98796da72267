#include "engine/ui/event_trigger.h"

REGISTER_COMPONENT(EventTrigger);
