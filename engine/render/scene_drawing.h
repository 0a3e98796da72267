#pragma once
#include <cstdint>

class Camera;
class DrawingStamp;

// Quick has stairs at its edges, Coarse is also drawn smaller. They are for frames that would take too long.
enum class DrawDetail { Fine, Quick, Coarse };

// Draws what the cameras see. frame_drawing.cpp says when.
bool DescribeScene(DrawingStamp& stamp);  // true: something wants to be drawn every frame
void DrawScene(DrawDetail detail = DrawDetail::Fine);  // all running cameras; the window's ones into a picture that is kept
void ShowScene(bool isNew);         // that picture, into the window
void RenderCamera(Camera& camera);  // one at once
void FreeSceneMemory();             // while no camera runs
