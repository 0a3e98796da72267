#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/render/line_renderer.h"
#include "engine/render/mesh_renderer.h"

// What figures in a plane are drawn with.

inline constexpr Vec3 kLift{0, 0, 0.002f};  // of construction lines, off the figure

// A line on an object of its own.
LineRenderer* AddFlatLine(SceneObject* parent, const std::string& name, float width,
                          const std::shared_ptr<Material>& material);

// An object at the world's origin for an area whose points are given in the world. It never catches the pointer, since
// corners are dragged across it.
MeshRenderer* AddFlatArea(SceneObject* parent, const std::string& name, const std::string& meshName,
                          const std::vector<std::shared_ptr<Material>>& materials);
