/*
 * Gives a test its own world: an empty scene, a temporary folder, a recorded log and made-up
 * input. Frame, Run and RunUntil move the world on, and the input methods go through ShowInput,
 * which shows a change for one frame and then clears what was momentary. Errors in the log that
 * the test hasn't claimed with Logged are reported when the stage is destroyed. World, input and
 * log sink are global, so stages must follow one another.
 */
#include "engine/testing/stage.h"

#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/data/resources.h"
#include "engine/data/scene_reader.h"
#include "engine/platform/files.h"

// Null until a test runner sets it; unexpected errors then go unreported.
static void (*failure)(const std::string&);
void SetStageFailure(void (*fail)(const std::string&)) {
    failure = fail;
}

static constexpr float kFrame = 1 / 60.0f;

Stage::Stage() {
    ResetWorld();
    folder_ = (std::filesystem::temp_directory_path() / "vossara-stage-XXXXXX").string();
    // mkdtemp replaces the X's in place, so folder_ holds the real name afterwards.
    if (!mkdtemp(folder_.data())) LogError("Stage: no folder ", folder_);
    SetPersistentFolder(folder_);
    SetLogSink([this](LogLevel level, const std::string& text) { lines_.push_back({level, text}); });
    InputSnapshot input;
    input.screenSize = {1920, 1080};
    input.mouse.present = input.keyboard.present = true;
    SetInput(input);
}

Stage::~Stage() {
    // Done while the log is still recorded, so errors from tearing down count too. The sink refers
    // to this stage and has to go before lines_ does.
    ResetWorld();
    SetLogSink({});
    SetInput({});
    if (resources_) RemoveResourceRoot(resources_);
    DeleteFolder(folder_);
    for (const Line& line : lines_) {
        if (line.level == LogLevel::Error && !line.expected && failure)
            failure("unexpected error in the log: " + line.text);
    }
}

SceneObject* Stage::Load(std::string_view xml) {
    const XmlDocument document = XmlDocument::Parse(std::string(xml));
    const MadeObjects made = ReadObjects(document, {"stage"}, {.alsoReached = RootObjects()});
    GoLive(made.roots);
    return made.roots.empty() ? nullptr : made.roots.front();
}

void Stage::Frame(int count) {
    for (int i = 0; i < count; ++i) {
        RunFrame(kFrame);
        time_ += kFrame;
    }
}

void Stage::Run(float seconds) {
    // The half frame in the loop rounds to the nearest count: Run(0.02) spans 1.2 frames and runs
    // one, Run(0.03) spans 1.8 and runs two.
    const double end = time_ + seconds;
    while (time_ + kFrame / 2 < end) Frame();
    time_ = end;  // halves of frames add up
}

bool Stage::RunUntil(const std::function<bool()>& done) {
    // Ten seconds by the real clock, since it may wait for other threads or a server; the short
    // sleep leaves them time. The frames still advance by a sixtieth each.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (!done()) {
        if (std::chrono::steady_clock::now() > end) return false;
        Frame();
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return true;
}

// ---- the log ----

bool Stage::Logged(std::string_view part) {
    const auto line = std::ranges::find_if(lines_, [&](const Line& each) {
        return each.level != LogLevel::Info && !each.expected && each.text.find(part) != each.text.npos;
    });
    if (line == lines_.end()) return false;
    // A claimed line isn't found again, so an error logged twice needs two calls. Info lines are
    // passed over.
    line->expected = true;
    return true;
}

std::string Stage::Log() const {
    std::string all;
    for (const Line& line : lines_) all += line.text + "\n";
    return all;
}

void Stage::AddResource(const std::string& path, std::string_view text) {
    const std::string folder = folder_ + "/resources";
    WriteText(folder + "/" + path, text);
    // The root is added once; later calls just put another file into its folder.
    if (resources_) return;
    resources_ = FolderRoot(folder);
    resources_->priority = 1000;
    AddResourceRoot(resources_);
}

// ---- input ----

void Stage::ShowInput(const std::function<void(InputSnapshot&)>& change) {
    // Starts from the present input, so held buttons, keys and touches last from call to call.
    InputSnapshot input = Input();
    change(input);
    SetInput(input);
    Frame();

    // Clears what holds for one frame, or the next would see the same press again. Released
    // touches go here, after a frame has seen them. No frame runs after this.
    input = Input();
    for (ButtonState* button : {&input.mouse.left, &input.mouse.right, &input.mouse.middle}) {
        button->pressed = button->released = false;
    }
    input.mouse.movement = input.mouse.wheel = Vec2(0);
    std::erase_if(input.touches, [](const Touch& touch) { return touch.released; });
    for (Touch& touch : input.touches) {
        touch.pressed = false;
        touch.movement = Vec2(0);
    }
    input.keyboard.pressed.reset();
    input.keyboard.released.reset();
    input.keyboard.strokes.clear();
    SetInput(input);
}

void Stage::SetScreen(Int2 size) {
    ShowInput([&](InputSnapshot& input) { input.screenSize = size; });
}

static void MoveMouse(InputSnapshot& input, Vec2 to) {
    // Has to come before the position changes, or the movement would be zero.
    input.mouse.movement = to - input.mouse.position;
    input.mouse.position = to;
}

void Stage::MovePointer(Vec2 to) {
    ShowInput([&](InputSnapshot& input) { MoveMouse(input, to); });
}

void Stage::Press(Vec2 at) {
    ShowInput([&](InputSnapshot& input) {
        MoveMouse(input, at);
        input.mouse.left = {.held = true, .pressed = true};
    });
}

void Stage::Release() {
    ShowInput([](InputSnapshot& input) { input.mouse.left = {.released = true}; });
}

void Stage::Click(Vec2 at) {
    Press(at);
    Release();
}

void Stage::Drag(Vec2 from, Vec2 to, int frames) {
    Press(from);
    // From 0 to 100 in 4 frames the pointer passes 25, 50, 75 and 100. With the press and the
    // release that makes six frames.
    for (int i = 1; i <= frames; ++i) MovePointer(from + (to - from) * (float(i) / float(frames)));
    Release();
}

void Stage::Wheel(Vec2 at, float notches) {
    ShowInput([&](InputSnapshot& input) {
        MoveMouse(input, at);
        input.mouse.wheel.y = notches;
    });
}

int Stage::StartTouch(Vec2 at) {
    // Shared by all stages, so an id isn't used twice in one process.
    static int lastId = 0;
    ShowInput([&](InputSnapshot& input) {
        input.hasTouchscreen = true;
        input.touches.push_back({.id = ++lastId, .start = at, .position = at, .pressed = true});
    });
    return lastId;
}

void Stage::MoveTouch(int id, Vec2 to) {
    ShowInput([&](InputSnapshot& input) {
        for (Touch& touch : input.touches) {
            // An unknown id changes nothing, but the frame still runs.
            if (touch.id != id) continue;
            touch.movement = to - touch.position;
            touch.position = to;
        }
    });
}

void Stage::EndTouch(int id) {
    ShowInput([&](InputSnapshot& input) {
        for (Touch& touch : input.touches) touch.released |= touch.id == id;
    });
}

void Stage::HoldKey(Key key) {
    ShowInput([&](InputSnapshot& input) {
        input.keyboard.held.set(size_t(key));
        input.keyboard.pressed.set(size_t(key));
        input.keyboard.strokes.push_back({.key = key});
    });
}

void Stage::ReleaseKey(Key key) {
    ShowInput([&](InputSnapshot& input) {
        input.keyboard.held.reset(size_t(key));
        input.keyboard.released.set(size_t(key));
    });
}

void Stage::PressKey(Key key, bool shift, bool control) {
    ShowInput([&](InputSnapshot& input) {
        // Also lets go of Shift when it isn't wanted, even if HoldKey had pressed it.
        input.keyboard.held.set(size_t(Key::LeftShift), shift);
        input.keyboard.held.set(size_t(Key::LeftControl), control);
        input.keyboard.held.set(size_t(key));
        input.keyboard.pressed.set(size_t(key));
        input.keyboard.strokes.push_back({.key = key, .shift = shift, .control = control});
    });
    ShowInput([&](InputSnapshot& input) {
        // Lets go of all keys, including those from HoldKey.
        input.keyboard.held.reset();
        input.keyboard.released.set(size_t(key));
    });
}

void Stage::Type(std::string_view text) {
    // The whole text arrives as one stroke in one frame, with no key held or pressed.
    ShowInput([&](InputSnapshot& input) { input.keyboard.strokes.push_back({.text = std::string(text)}); });
}
