#pragma once
#include "lesson_player/core/content_element.h"
#include "lesson_player/elements/audio_player.h"

// A sound of the lesson's package, with a caption.
class QelMCAudio : public QelModularContent {
public:
    Ref<RichLabel> contentLabel;
    std::string myContent;
    Ref<QelAudioHandler> myAudioHandler;

    void Initialize(const TagProperties& properties) override;
    void AppendContent(const std::string& line) override { myContent += line; }
    void DoneAppending() override;
};
