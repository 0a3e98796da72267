#pragma once
#include <string>
#include <vector>

#include "engine/core/callback.h"
#include "engine/ui/graphic.h"

// Builds the pieces of the side panel from texts in bracket markup: plain lines, with tags in braces ({b}...{/b}), and
// lines such as "[Title]...[/Title]", "[Image]path[/Image]", "[Table]", "[Slider:Name][Init:0.5]". A text may carry one
// "[Action]...[/Action]", which a click on it runs: by the listener, else by the scene's step texts.
class ContentCreatorFromText {
public:
    using ActionListener = Callback<const std::string&>;
    using Pieces = std::vector<RectTransform*>;  // in order, without a parent

    static Pieces GetContentFromText(std::string text, RectTransform* fontSizeRef, std::string& title, bool requireDoubleLine = false,
                                     const ActionListener& actionListener = {});
    static std::string FindUniqueAction(const std::string& line);  // "" for none or several

    static RectTransform* CreateTextContent(std::string text, RectTransform* fontSizeRef, const ActionListener& actionListener,
                                            const std::string& prefab, const std::string& prefabWithAction, const std::string& name);
    static RectTransform* CreateLineBreak();
    static RectTransform* CreateImageContent(std::string source, const ActionListener& actionListener);
    static RectTransform* CreateTableContent(std::string source, const ActionListener& actionListener);
    static RectTransform* CreateTableCellContent(std::string text, const ActionListener& actionListener, bool title);
    static void AddUniqueActionButton(const std::string& action, SceneObject* target, Graphic* targetGraphic, const ActionListener& actionListener);

    // "[Prefab:Name]" in a line chooses another template.
    static std::string GetPrefab(const std::string& line, const std::string& defaultPrefab);
    static std::string GetMessage(const std::string& line);
};
