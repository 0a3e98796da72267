/*
 * Takes no text: a line with content is logged and dropped.
 */
#include "lesson_player/elements/spacer.h"

REGISTER_COMPONENT(QelMCSpacer, BASE(QelModularContent));

void QelMCSpacer::AppendContent(const std::string& line) {
    if (!line.empty()) LogError("Appending text content to spacer, this is not yet supported.");
}
