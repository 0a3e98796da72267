#pragma once
#include <string>
#include <utility>
#include <vector>

#include "scene_lessons/framework/persistence.h"
#include "scene_lessons/framework/track.h"

// Counts how often the learner has entered each step, in a file of its own: "#Scene@step:2@other:1#Scene2@step:3".
class StepRecorder : public Tracked, public ZorSerial {
public:
    static constexpr const char* persistFile = "stepRecord.txt";
    static constexpr char trackDiv = '#', stepDiv = '@', countDiv = ':';

    static StepRecorder& GetRecorder();  // counts from its first use on
    StepRecorder();

    void AddView(const std::string& stepID, const std::string& sceneID) { ++CountOf(stepID, sceneID); }
    int GetView(const std::string& stepId, const std::string& scene) const;
    bool IsPartViewed(const TrackPart* part) const;  // its quizzes answered, too

    std::string Serialize() override;
    void Restore(const std::string& serial) override;
    bool KeepOnSceneChange() override { return true; }
    void StoreUse();
    void RestoreUse();

private:
    using Counts = std::vector<std::pair<std::string, int>>;
    void RestoreScene(const std::string& scene, const std::vector<std::string_view>& pieces);  // its name, then its steps
    int& CountOf(const std::string& stepID, const std::string& sceneID);

    std::vector<std::pair<std::string, Counts>> viewCount;  // by scene, in the order they came
};

// Has the record written when the app loses the focus or ends, and when the scene is left.
class StepRecorderCallerOnDestroy : public Component {
public:
    void OnFocus(bool focused) override {
        if (!focused) StepRecorder::GetRecorder().StoreUse();
    }
    void OnDestroy() override { StepRecorder::GetRecorder().StoreUse(); }
};
