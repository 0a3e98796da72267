#pragma once
#include <map>

#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "foundation/core/package_resources.h"

// A window with a title, an icon, perhaps a picture, and one or more texts of which one is shown. "###" ends a part of a
// text and begins the name of its bookmark, up to the next "###".
class PopUpHandler : public Component {
public:
    // One text: an object and a label for each of its blocks, the first blocks with a bookmark each.
    class PopUpText {
    public:
        std::string id, rawText;
        Ref<PopUpHandler> handler;
        std::vector<Ref<SceneObject>> objects;
        std::vector<Ref<TextGraphic>> texts;
        std::vector<std::string> bookmarks;
        int currentMark = 0;

        PopUpText(const std::string& text, std::string id, PopUpHandler* handler, bool fromHtml);
        void LoadText(const std::string& text, bool fromHtml);
        void SetupText(const std::string& text, bool centre);
        static bool TrimFromHtml(const std::string& text, std::string& outText);  // whether it stands in the middle
        void LoadRectTransform(RectTransform* target);

        void SetOn() { SetShown(true); }
        void SetOff() { SetShown(false); }
        void SelectBookMark(const std::string& bookmark);  // the top where it has none of that name
        void SelectBookmark(int index);
        void NextMark() { SelectBookmark(currentMark + 1); }
        void PrevMark() { SelectBookmark(currentMark - 1); }
        bool HaveBookMark(const std::string& bookmark) const;
        void SetSize(int size);
        std::vector<std::string> GetBookmarkList() const { return bookmarks; }

    private:
        void SetShown(bool shown);
        void AddBlock(const std::string& part);
    };

    static constexpr const char *defaultId = "TEXT_", *bmMk = "###";
    inline static int idCount = 0;

    std::vector<int> sizes{18, 21, 26, 32, 38, 44};
    int size = 3;
    Ref<TextGraphic> textUISample;  // each block is a copy; its parent is the column of texts
    Ref<Image> topMenuIcon;
    Ref<TextGraphic> topTitle;
    Ref<SceneObject> sideImageGO;
    Ref<Image> sideImageImg;
    Ref<SceneObject> nextText, prevText, nextBookmk, prevBookmk;
    Ref<Button> okButton, backButton;
    bool showTextNav = true, showBookmkNav = false, fromHtml = false;
    std::map<std::string, std::shared_ptr<PopUpText>> texts;
    std::vector<std::string> ids;  // in the order they came
    std::shared_ptr<PopUpText> currentText;
    Event<PopUpText*, const std::string&> TextWasSelected;  // and its bookmark

    void LoadText(std::string id, const std::string& text, const std::string& title, std::shared_ptr<Sprite> icon, std::shared_ptr<Sprite> sideImage);
    void LoadRectTransforms(std::string id, const std::vector<RectTransform*>& transforms);
    void SetText(int index);
    void SetText(const std::string& id, const std::string& bookmark);
    void SetText(const std::shared_ptr<PopUpText>& text, const std::string& bookmark);
    void NextText() { StepText(1); }
    void PrevText() { StepText(-1); }

    void NextMark();
    void PrevMark();
    void SelectBookmark(const std::string& mark);  // of the text that is shown
    void FindBookMark(const std::string& mark);    // of any text, which is then shown

    void TextBig() { SetSize(size + 1); }
    void TextSmall() { SetSize(size - 1); }
    void SetSize(int index);
    void SetRawSize(int size);

    void ScrollTo(RectTransform* element);  // none: to the top
    void RegisterReturn(const Callback<>& callback);

private:
    friend class PopUpText;
    RectTransform* Column() const;
    std::string IdFor(std::string id) const;
    int PositionOf(const std::string& id) const;
    void StepText(int by);
    void ShowPicture(std::shared_ptr<Sprite> picture);
    Routine TweenScrollToPos(Ref<ScrollView> scroll, float endPos);

    RoutineHandle scrolling;
};

// For trying texts in a window.
class PopUpTester : public Component {
public:
    std::vector<std::string> texts;
    Ref<PopUpHandler> puh;

    void OnStart() override;
};
