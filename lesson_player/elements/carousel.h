#pragma once
#include "engine/animation/animator.h"
#include "engine/ui/button.h"
#include "lesson_player/core/content_element.h"

// Shows one of its elements at a time, with its neighbours beside it. It is as high as the highest one needs, unless the
// lesson says how high.
class QelMCPopupCarousel : public QelModularContent, public IQelMCDisplay, public LayoutPart {
public:
    Ref<Button> prevButton, nextButton;
    Ref<RectTransform> prevHolder, currHolder, nextHolder, inactiveHolder;
    std::string initButtonAnim = "ButtonInit", midButtonAnim = "ButtonMiddle", endButtonAnim = "ButtonEnd",
                singleButtonAnim = "ButtonSingle";
    std::string prevAnim = "Previous", nextAnim = "Next", idleAnim = "Idle";
    float transitionTime = 0.5f;

    Ref<Animator> myAnimator;
    bool transitioning = false;
    int currIndex = 0;
    std::vector<Ref<IQelModularContent>> myContent;

    SceneObject* GetGO() override { return object; }
    void Initialize(const TagProperties& properties) override;
    void Show() override;
    void AddContentToDisplay(IQelModularContent* content) override;
    void AddLabel(const MCLabel& label) override;
    void AppendContent(const std::string& line) override;
    void ClosedTag() override;

    void NextBtnPress() { Go(1, nextAnim); }
    void PrevBtnPress() { Go(-1, prevAnim); }
    void UpdateButtonsAnim();

    void OnUpdate() override;
    void OnDisable() override { wasCutOff_ |= std::exchange(transitioning, false); }
    float Wish(SizeKind kind, int axis) override;
    void PlaceChildren(int axis) override;

private:
    static constexpr int kItemLayer = 0, kButtonLayer = 1;

    void Go(int step, const std::string& anim);
    Routine PlayAnimAndUpdateStepParents(std::string anim);
    void Seat();
    void Put(int index, RectTransform* place);

    float lettersSeen_ = 0;
    bool wasCutOff_ = false;  // hidden within a transition
};
