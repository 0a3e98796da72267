#pragma once
#include "lesson_player/core/content_element.h"

// Room between elements, blank or with a line. Which way it lies is said by its template.
class QelMCSpacer : public QelModularContent {
public:
    void AppendContent(const std::string& line) override;
};
