#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/world.h"
#include "engine/platform/input.h"

// Where a test plays: an empty world, a clock that only the test moves, made-up input and an own data folder.
// An error in the log that the test doesn't ask for makes it fail.
//
//   Stage stage;
//   auto dialog = stage.Load(R"(<object><Button/></object>)");
//   stage.Run(1.5f);
class Stage {
public:
    Stage();
    ~Stage();
    Stage(const Stage&) = delete;
    Stage& operator=(const Stage&) = delete;

    // Objects as files describe them, in the world and running; the first one of a scene is returned.
    SceneObject* Load(std::string_view xml);
    template <class T>
    T* Load(std::string_view xml) {
        SceneObject* object = Load(xml);
        return object ? object->GetBelowWithInactive<T>() : nullptr;
    }
    Tracked* Owner() { return &owner_; }  // of listeners that live as long as the stage

    void Frame(int count = 1);  // each lasts 1/60 s
    void Run(float seconds);
    bool RunUntil(const std::function<bool()>& done);  // for what other threads work on; false after 10 real seconds

    // ---- the log ----
    // True when an error or a warning with this text came since the last question; it then counts as expected.
    bool Logged(std::string_view part);
    std::string Log() const;  // all lines since the beginning

    // ---- files ----
    const std::string& Folder() const { return folder_; }              // the app's persistent folder; gone afterwards
    void AddResource(const std::string& path, std::string_view text);  // "Controls/Button.xml", before all others

    // ---- input: each call lasts a frame, so that everybody sees it ----
    void SetScreen(Int2 size);
    void MovePointer(Vec2 to);
    void Press(Vec2 at);
    void Release();
    void Click(Vec2 at);
    void Drag(Vec2 from, Vec2 to, int frames = 5);
    void Wheel(Vec2 at, float notches);
    int StartTouch(Vec2 at);  // its id
    void MoveTouch(int id, Vec2 to);
    void EndTouch(int id);
    void PressKey(Key key, bool shift = false, bool control = false);  // and releases it
    void HoldKey(Key key);
    void ReleaseKey(Key key);
    void Type(std::string_view text);

private:
    struct Line {
        LogLevel level;
        std::string text;
        bool expected = false;
    };
    void ShowInput(const std::function<void(InputSnapshot&)>& change);

    Tracked owner_;
    std::vector<Line> lines_;
    std::string folder_;
    double time_ = 0;  // asked for with Run
    std::shared_ptr<class ResourceRoot> resources_;
};

// Test programs say here how a test fails.
void SetStageFailure(void (*fail)(const std::string& text));
