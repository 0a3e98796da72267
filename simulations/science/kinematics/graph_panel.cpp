/*
 * Shares one graph panel among several runs and draws a straight line between two transforms. Runs
 * ask for the panel and release it by an ID, and it is hidden when the last ID is gone. Dragging
 * its grip switches a camera lock on and off through messages to this object. The trail sets its
 * two points anew in its late update.
 */
#include "simulations/science/kinematics/graph_panel.h"

#include <algorithm>

#include "foundation/widgets/drag_panel.h"

REGISTER_COMPONENT(CinematicaGraphPlotter, FIELD(graphPlane), METHOD(SetShowSpace), METHOD(SetShowSpeed), METHOD(SetShowAcceleration), METHOD(ShowSpaceOnly),
                   METHOD(OnDragStart), METHOD(OnDragEnd), OPEN_TO_CONTENT);
REGISTER_COMPONENT(CinematicaRunnerTrail, FIELD(lineMaterial), FIELD(lineSize), FIELD(init), FIELD(end), FIELD(maxDist),
                   FIELD(onlyPositiveDeltaX), ORDER(90), OPEN_TO_CONTENT);

// ---- the panel ----

void CinematicaGraphPlotter::Init() {
    if (!graphPlane) return LogError("There is no graph panel for ", object->Path());
    for (SceneObject* each : graphPlane->BelowWithInactive()) {
        const std::string& name = each->Name();
        if (auto* grip = each->Get<DragPanel>(); grip && name == "Dragger") grip->messageTargets.push_back(object);
        if (name == "SpaceToggle") spaceToggle = each->Get<Toggle>();
        if (name == "SpeedToggle") speedToggle = each->Get<Toggle>();
        if (name == "AccelerationToggle") accelerationToggle = each->Get<Toggle>();
    }
    graphPlane->SetActive(false);
    camLocker = Add<MCALockCamera>();
    camLocker->SetEnabled(false);
    currUsers.clear();
}

void CinematicaGraphPlotter::RequestGraphPanel(const std::string& userID) {
    // A found spaceToggle marks that Init() has run. Running it again would hide the panel, forget
    // its users and add a second camera lock.
    if (!spaceToggle) Init();
    if (!graphPlane) return;
    graphPlane->SetActive(true);
    if (std::ranges::find(currUsers, userID) == currUsers.end()) currUsers.push_back(userID);
}

void CinematicaGraphPlotter::ReleaseGraphPanel(const std::string& userID) {
    // erase returns how many IDs it removed, so a release by someone who never asked changes
    // nothing.
    if (std::erase(currUsers, userID) && currUsers.empty() && graphPlane) graphPlane->SetActive(false);
}

void CinematicaGraphPlotter::ShowSpaceOnly() {
    SetShowSpace(true);
    SetShowSpeed(false);
    SetShowAcceleration(false);
}

void CinematicaGraphPlotter::OnDragStart() {
    MCam::LockAll();
    if (camLocker) camLocker->SetEnabled(true);
}

void CinematicaGraphPlotter::OnDragEnd() {
    if (camLocker) camLocker->SetEnabled(false);
}

// ---- the trail ----

void CinematicaRunnerTrail::OnStart() {
    if (!lineMaterial) LogWarning("There is no material for the line on ", object->Name());
    line = Add<LineRenderer>();
    line->SetSharedMaterial(lineMaterial);
    line->SetWidth(lineSize);
    line->SetPointCount(2);
    cycle = 0;
}

void CinematicaRunnerTrail::Draw(Vec3 from, Vec3 to) {
    if (line) line->SetPoints({from, to});
}

void CinematicaRunnerTrail::OnLateUpdate() {
    // Both points stay at the origin for three late updates, which gives a line of no length.
    if (cycle < 3) {
        ++cycle;
        return Draw(Vec3(0), Vec3(0));
    }
    if (!init || !end) return;
    const Vec3 from = init->Position(), to = end->Position();
    if (onlyPositiveDeltaX && from.x > to.x) return Draw(Vec3(0), Vec3(0));
    // With maxDist 2 and ends 5 apart, the line stops 2 along the way.
    Draw(from, maxDist > 0 && Distance(from, to) > maxDist ? from + Normalized(to - from) * maxDist : to);
}

void CinematicaRunnerTrail::OnDisable() {
    // The three frames of waiting begin again when it is next enabled.
    cycle = 0;
    Draw(Vec3(0), Vec3(0));
}
