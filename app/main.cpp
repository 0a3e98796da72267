/*
 * Takes the app from its command line to its exit code. main settles what needs no window, such as
 * the help or the data check, and leaves the rest to Run. Run opens the window, lets Open bring up
 * a template, an experience or a scene, and then reads input and runs one frame after another.
 * Normal use follows the clock, while a picture is made in fixed time steps without the sound
 * card. Whatever Run returns, main ends the app, saves the preferences and closes the window in
 * that order.
 */
#include <chrono>
#include <cstdio>
#include <thread>

#include "app/experience_preview.h"
#include "app/preview.h"
#include "engine/core/world.h"
#include "engine/data/check.h"
#include "engine/data/scene_library.h"
#include "engine/media/sound_output.h"
#include "engine/platform/command_line.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/platform/preferences.h"
#include "engine/platform/window.h"
#include "engine/render/frame_drawing.h"
#include "foundation/screens/window_closing.h"
#include "foundation/text/translator.h"

using Time = std::chrono::steady_clock;
static constexpr float kFrame = 1 / 60.0f;

// The returned number becomes the exit code: 0 only where the list of problems is empty.
static int Check() {
    const auto problems = CheckData();
    for (const DataProblem& problem : problems) std::printf("%s\n", problem.ToText().c_str());
    return problems.empty() ? 0 : 1;
}

// The first match wins: a template, then an experience, then a scene. The language is set before
// all of them, so that whatever opens is already in it.
static bool Open(const CommandLine& line) {
    if (!line.language.empty()) {
        QelTranslator::Initialize();
        QelTranslator::language = line.language;
    }
    if (!line.templateName.empty()) return ShowTemplate(line.templateName);
    if (!line.experience.empty()) return OpenExperience(line.experience, line.step, line.language, !line.data.empty());
    ReadBuildScenes();
    // A scene opened by its name skips the first scene, so the app's services are made here.
    // Without a name, scene 0 is loaded and nothing is added.
    if (!line.scene.empty()) StartServices();
    // The step has to be left waiting before the load starts. BeginAtStep uses step - 1 as an
    // index, so 0 must not reach it.
    if (!line.scene.empty() && line.step > 0) BeginAtStep(line.scene, line.step);
    const auto load = line.scene.empty() ? LoadScene(0) : LoadScene(line.scene);
    while (!load->IsDone() && !load->HasFailed()) {
        // Loading goes on while frames run, so waiting without them could last forever.
        RunFrame(kFrame);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return !load->HasFailed();
}

// Waits for the rest of the frame. Frames in which nothing changes cost next to nothing, so the machine rests.
static float WaitForFrame() {
    static Time::time_point last = Time::now(), next = last;
    const std::chrono::microseconds frame(1'000'000 / std::max(TheClock().targetRate, 1));
    // A frame that comes late is made up for by shorter waits, but for 50 milliseconds at most. At
    // a rate of 60 a frame lasts 16666 microseconds, so after a stall of a second about three
    // frames follow without a pause instead of sixty.
    next = std::max(next + frame, Time::now() - std::chrono::milliseconds(50));
    std::this_thread::sleep_until(next);
    const auto now = Time::now();
    // The time really passed since the last call is returned, not the planned length of a frame.
    return std::chrono::duration<float>(now - std::exchange(last, now)).count();
}

static void PassOnStates() {
    static bool focused = true, paused = false;
    if (std::exchange(focused, Input().focused) != focused) TellFocus(focused);
    if (std::exchange(paused, Input().paused) != paused) TellPause(paused);
}

static bool IsWindowClosed() {
    if (!Input().quit) return false;
    // Where something wants to be asked first, it is called and the app runs on. Only without such
    // a callback does the window count as closed.
    const Callback<> ask = InsteadOfClosing();
    ask();
    return !ask.IsAlive();
}

static int Run(const CommandLine& line) {
    if (!OpenWindow("Vossara", line.size == Int2(0) ? Int2(1280, 720) : line.size)) return 1;
    ReadInput();
    if (!Open(line)) return 1;
    // Pictures don't depend on how fast the machine is.
    const bool isPicture = !line.shot.empty();
    UseSoundCard(!isPicture);
    // 0 means no limit. A picture is taken after 60 frames unless the command line gives another
    // number.
    const int frames = line.frames ? line.frames : isPicture ? 60 : 0;
    for (int frame = 0; !IsQuitAsked() && !IsWindowClosed() && (!frames || frame < frames); ++frame) {
        const float seconds = isPicture ? kFrame : WaitForFrame();
        ReadInput();
        PassOnStates();
        RunFrame(seconds);
        // While a scene is still coming, the frame isn't counted. With a limit of 10, a picture
        // shows the scene after ten frames without loading, however long that took.
        if (!isPicture || !IsSceneComing()) continue;
        --frame;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    // Without a picture the result is 0; with one it is 0 only if the file could be written.
    return !isPicture || WriteBytes(line.shot, EncodePng(CaptureScreen(), PictureChannels::Rgb)) ? 0 : 1;
}

int main(int count, char** arguments) {
    std::string error;
    const auto line = ParseCommandLine({arguments + 1, arguments + count}, error);
    if (!line) std::fprintf(stderr, "%s\n", error.c_str());
    if (!line) return 2;
    if (line->help) std::printf("%s", CommandLineHelp().c_str());
    if (line->help) return 0;
    // This comes before the check and before Run, so that both already work with the given folder.
    if (!line->data.empty()) SetPersistentFolder(line->data);
    if (line->check) return Check();
    const int result = Run(*line);
    EndApp();
    SavePreferences();
    CloseWindow();
    return result;
}
