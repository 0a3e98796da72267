#pragma once
#include <cstdint>
#include <vector>

#include "engine/math/vector.h"

// Components that others can take triangles from: a mesh collider takes those of the mesh that stands beside it.
class ITriangles {
public:
    virtual ~ITriangles() = default;
    virtual unsigned TrianglesState() const = 0;  // no two different sets share a number; 0: there are none
    virtual void GetTriangles(std::vector<Vec3>& vertices, std::vector<uint32_t>& corners) const = 0;
};
