#pragma once
#include <string>

#include "engine/ui/label.h"
#include "simulations/math/polygons/builder.h"

enum class PolygonKind { Any, Convex, Hollow, Star };
ENUM_NAMES(PolygonKind, Any, Convex, Hollow, Star)

// What a figure has to be like; 0 asks for nothing.
struct PolygonTask {
    std::string termID;  // of its words
    int corners = 0;
    PolygonKind kind = PolygonKind::Any;
    int rightAngles = 0;  // at least
    int area = 0;         // in squares, about

    bool IsFulfilledBy(const std::vector<Vec3>& outline, float squareSize) const;
};

// Asks for one figure after the other, which the learner makes with a builder.
class PolygonTasks : public Component {
public:
    Ref<PolygonBuilder> builder;
    std::vector<PolygonTask> tasks;
    std::string termFile;
    Ref<TextGraphic> words, count;
    Ref<SceneObject> praise;
    float squareSize = 0.1f;
    float patience = 0.4f;  // seconds that a figure has to stay as it is
    float praiseTime = 1.8f;

    void StartAgain();
    int Solved() const { return solved; }

    void OnStart() override { Ask(); }
    void OnUpdate() override;

private:
    void Ask();

    std::vector<Vec3> outline;
    float since = 0;  // that the figure looks so, or that it is praised
    int solved = 0;
    bool isPraising = false;
};
