#pragma once
#include "engine/math/rotation.h"

// For whoever keeps or saves a pose: the former degrees as long as they still say the same turn. Many do, and those that
// are read back differ by rounding, so that files would change by themselves.
Vec3 StableEuler(const Quat& rotation, Vec3 former);
