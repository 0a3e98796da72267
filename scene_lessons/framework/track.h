#pragma once
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/ref.h"

class Track;
class TrackLesson;
class TrackPart;

// A lesson, part or step of a track, and the scene that shows it: without a scene the one in which it is read.
class TrackNode : public Tracked {
public:
    const std::string id, sceneId;

    TrackNode(const std::string& id, const std::string& scene);
    std::string displayName() const;
};

class TrackStep : public TrackNode {
public:
    TrackPart* const parent;
    TrackStep(const std::string& id, TrackPart* parent, const std::string& scene) : TrackNode(id, scene), parent(parent) {}
};

class TrackPart : public TrackNode {
public:
    TrackLesson* const parent;
    TrackPart(const std::string& id, TrackLesson* parent, const std::string& scene) : TrackNode(id, scene), parent(parent) {}

    std::vector<TrackStep*> steps() const;
    TrackStep* AddStep(const std::string& stepId, const std::string& scene);

private:
    std::vector<std::unique_ptr<TrackStep>> _steps;
};

class TrackLesson : public TrackNode {
public:
    Track* const parent;
    TrackLesson(const std::string& id, Track* parent, const std::string& scene) : TrackNode(id, scene), parent(parent) {}

    std::vector<TrackPart*> parts() const;
    TrackPart* AddPart(const std::string& partId, const std::string& scene);

private:
    std::vector<std::unique_ptr<TrackPart>> _parts;
};

// A course through scenes: lessons with parts with steps, and the step that is selected now.
class Track : public Tracked {
public:
    explicit Track(std::string id) : id(std::move(id)) {}
    Track(const Track&) = delete;

    const std::string id;
    std::vector<TrackStep*> stepsList;  // of all lessons and parts
    int currentStep = -1;  // nothing selected yet
    int version = -1;      // of its file

    std::vector<TrackLesson*> lessons() const;

    // A part comes into the last lesson, a step into the last part. Without one to go into nothing is added.
    TrackLesson* AddLesson(const std::string& lesson, const std::string& scene);
    TrackPart* AddPart(const std::string& partId, const std::string& scene);
    TrackStep* AddStep(const std::string& stepId, const std::string& scene);  // a repeated id gets a number: "Atria@01"

    TrackStep* SelectStep(const std::string& stepId, bool select);  // none where the track has no such step
    TrackStep* SelectStep(int index, bool select);                  // the nearest one there is
    TrackStep* NextStep(bool select) { return SelectStep(currentStep + 1, select); }
    TrackStep* PrevStep(bool select) { return SelectStep(currentStep - 1, select); }
    TrackStep* Current() { return SelectStep(currentStep, false); }  // the first one while nothing is selected
    void ResetCurrent() { currentStep = -1; }

    std::string CurrentStepIDIncludingInit();  // "init" while nothing is selected
    TrackStep* PeekNext(const std::string& stepId) { return SelectStep(GetIndex(stepId) + 1, false); }
    int GetIndex(const std::string& stepId) const;  // 0 for an id that isn't there
    std::vector<std::string> GetAllStepIds() const;
    std::string GetStartingScene() const;

private:
    std::vector<std::unique_ptr<TrackLesson>> _lessons;
    std::unordered_map<std::string, int> stepsId;  // their places in the list
};

// ---- tracks files ----

// Tells lessons, parts and steps apart by how far their lines are indented, whatever the number of tabs or blanks.
class IdentationIndexor {
public:
    int IdentationCount(const std::string& line, std::string& token);  // 0: a lesson; `token` is the line without it

private:
    std::vector<int> identationIndexes;  // depths in the order they were met
};

struct TracksFile {
    std::vector<std::shared_ptr<Track>> tracks;
    int version = 0;

    Track* Find(const std::string& id) const;
};
TracksFile ReadTracksFile(const std::string& text);
