#pragma once
#include <string>
#include <vector>

#include "engine/render/renderer.h"

// Components that take over where others are, without standing below them.

// Goes where another thing is, along chosen axes.
class PositionCopyBehaviour : public Component {
public:
    enum class axisType { All, X, Y, Z, XY, YZ, XZ, None };

    Ref<SceneObject> target;
    std::string cameraReference;  // not empty: the target is the scene's "MainCamera"
    axisType orientation = axisType::All;
    bool copyRotation = false;
    bool localPosition = false;  // both places count from the objects above

    void DoUpdate();
    void WasDragged() { DoUpdate(); }

    void OnStart() override;
    void OnLateUpdate() override { DoUpdate(); }
};
ENUM_NAMES(PositionCopyBehaviour::axisType, All, X, Y, Z, XY, YZ, XZ, None)

// Takes others along while its object is there, and puts them back afterwards. It begins switched off.
class CopyMyPosition : public Component {
public:
    std::vector<Ref<Transform>> targets;
    bool copyRotation = false;

    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    std::vector<Vec3> defaultPositions;  // as the targets
    std::vector<Quat> defaultRotations;
};

// Moves by a share of what another thing has moved.
class SoftInfluenceBehaviour : public Component {
public:
    enum class Axis { Full, XY, XZ, YZ, X, Y, Z };

    Ref<Transform> influence;
    float influenceFactor = 1;
    bool mirrored = false;
    Axis influenceAxis = Axis::Full;

    void DoUpdate();
    void WasDragged() { DoUpdate(); }

    void OnStart() override;
    void OnLateUpdate() override { DoUpdate(); }

private:
    Vec3 thisStartPos{0}, thatStartPos{0};
};
ENUM_NAMES(SoftInfluenceBehaviour::Axis, Full, XY, XZ, YZ, X, Y, Z)

// Is seen as long as what it stands on is.
class RendererLookAtParent : public Component {
public:
    void OnUpdate() override;
};
