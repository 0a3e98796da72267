#pragma once
#include <deque>
#include <string>
#include <utility>
#include <vector>

#include "lesson_player/core/tag_specs.h"

// The lesson editor's table of tags. Through it the reader makes an editor of each element in a lesson's file, also of those
// that no lesson can show.
class EditorTagSpecs : public ITagSpecification {
public:
    static EditorTagSpecs& GetInstance();
    static const std::vector<std::pair<std::string, std::string>>& PrefabsByTagID();  // tag or style, template

    SceneObject* GetTagPrefab(const std::string& id) override;
    const MCTag* GetTag(std::string_view id) override { return MCTagSpecs::GetInstance().GetTag(id); }
    SceneObject* MakeElement(const TagLine& line, bool isContainer) override;
    void KeepLine(const std::string& line) override { keptLines_.push_back(line); }

    // A new element of the author's. T is the editor that its template has.
    template <class T>
    T* Make(const std::string& tag, const TagProperties& properties = {}) {
        SceneObject* made = MakeNew(tag, properties);
        return made ? made->Get<T>() : nullptr;
    }

    void TakeKeptLines(SceneObject* container);  // at its end
    void TakeLinesAfter(SceneObject* root);
    void ForgetKeptLines() { keptLines_.clear(); }

    // The next steps that the reader meets only keep these texts.
    void KeepSteps(std::deque<std::string> texts) { keptSteps_ = std::move(texts); }

private:
    SceneObject* MakeNew(const std::string& tag, const TagProperties& properties);

    SceneObject* MakeUnreadStep();

    std::vector<std::string> keptLines_;  // since the last element
    std::deque<std::string> keptSteps_;
};
