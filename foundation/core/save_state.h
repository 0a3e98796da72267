/*
 * Describes a saved view as plain values that own their contents: a state holds annotations and
 * selected objects, and an annotation holds its lines and labels. Numbers, flags, vectors and
 * rotations have starting values, so a state made with {} can be saved as it is.
 * SaveStateManipulator writes and reads the whole tree.
 */
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/math/color.h"
#include "engine/math/rotation.h"
#include "engine/math/vector.h"

// One saved view of a scene-based lesson.
struct SavedLine {
    std::vector<Vec3> positions;
    Color color;
    float width = 0;
    int layer = 0;
};

struct SavedLabel {
    std::string text;
    Color color;
    Vec3 position{0}, _position{0}, localScale{0};
    // Not left at zeros, since a quaternion of zeros describes no rotation.
    Quat rotation{1, 0, 0, 0};
};

struct SavedAnnotation {
    Vec3 centerPosition{0};
    Quat centerRotation{1, 0, 0, 0};
    std::vector<SavedLine> lines;
    std::vector<SavedLabel> labels;
    float distanceFactor = 0;
    std::vector<Vec3> vertex;
    Vec3 referenceVertex1{0}, referenceVertex2{0};
    std::string anchorID;
};

struct SavedSelectedObject {
    // The colour is kept as text here, unlike the Color of lines and labels.
    std::string objID, highlightColor;
    bool highlighted = false, showingDetail = false, isTransparent = false, active = false;
};

struct SaveState {
    struct SaveStateData {
        Vec3 cameraPosition{0}, targetPosition{0};
        Quat cameraRotation{1, 0, 0, 0}, targetRotation{1, 0, 0, 0};
        float cameraDistance = 0, cameraMinDist = 0, cameraMaxDist = 0;
        std::string selectedObjectID;
        std::vector<SavedAnnotation> annotations;
        std::vector<SavedSelectedObject> selectables;
        std::string currentStep, uniqueString, sceneName, date, className, observations;
        float aspectCorrection = 0;
    };
    SaveStateData data;
};

class SaveStateManipulator {
public:
    // Takes folder and name joined by a slash, where PersistSaveState takes them apart.
    static std::optional<SaveState> LoadSaveState(const std::string& path);  // without the ending
    static void PersistSaveState(const std::string& path, const std::string& fileName, const SaveState& saveState);
    static void TrashSaveState(const std::string& /*fileName*/) {}
};
