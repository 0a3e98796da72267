#pragma once
#include <unordered_map>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

// A clock with a button for an experiment. Its owner counts the time and writes it here.
class UICronometro : public Component {
public:
    using CronometroListener = Callback<>;

    Ref<Label> myText;
    Ref<Button> myPlayPauseBtn;
    Ref<SceneObject> playIcon, pauseIcon;  // one of them is seen
    bool playing = false;
    CronometroListener playListener, pauseListener;

    void SetTimeOnClock(float seconds);
    void SetPlaying() { Show(true); }
    void SetPaused() { Show(false); }
    void TogglePlayPause() { Show(!playing); }
    void RegisterPlayListener(CronometroListener listener) { playListener = std::move(listener); }
    void RegisterPauseListener(CronometroListener listener) { pauseListener = std::move(listener); }
    void ClickOnMyButton();
    void AdjustIcons();

    void OnStart() override;

private:
    void Show(bool plays);
};

// Shows how far animators are, and holds them with the clock's button.
class AutoControleCronometro : public Component {
public:
    std::vector<Ref<Animator>> animators;
    Ref<UICronometro> cronometro;  // none: the one beside it

    void DoPlay();
    void DoPause();

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    UICronometro* Clock();

    std::unordered_map<Ref<Animator>, float> speeds;  // from before the pause
};
