/*
 * Leads through a list of tasks and judges the outline that stands in the builder. A figure that
 * fits has to stay unchanged for a while, then the praise is shown, and only after that the next
 * task is asked for. One clock serves both waits, so it goes back to zero when praise begins and
 * when a task is asked.
 */
#include "simulations/math/polygons/tasks.h"

#include <algorithm>
#include <cmath>

#include "engine/core/text.h"
#include "foundation/text/translator.h"
#include "simulations/math/polygons/measures.h"

REGISTER_RECORD(PolygonTask, FIELD(termID), FIELD(corners), FIELD(kind), FIELD(rightAngles), FIELD(area));
REGISTER_COMPONENT(PolygonTasks, FIELD(builder), FIELD(tasks), FIELD(termFile), FIELD(words), FIELD(count),
                   FIELD(praise), FIELD(squareSize), FIELD(patience), FIELD(praiseTime), METHOD(StartAgain));

static PolygonKind KindOf(const std::vector<Vec3>& outline) {
    if (!CrossingsOf(outline).empty()) return PolygonKind::Star;
    const std::vector<int> angles = WholeDegrees(InnerAngles(outline));
    // An angle of exactly 180 degrees, a corner on a straight side, still counts as convex.
    return std::ranges::any_of(angles, [](int angle) { return angle > 180; }) ? PolygonKind::Hollow
                                                                              : PolygonKind::Convex;
}

bool PolygonTask::IsFulfilledBy(const std::vector<Vec3>& outline, float squareSize) const {
    if (outline.size() < 3 || (corners > 0 && int(outline.size()) != corners)) return false;
    if (OnlyTouchesItself(outline)) return false;
    const PolygonKind is = KindOf(outline);
    if (kind != PolygonKind::Any && kind != is) return false;
    if (is == PolygonKind::Star) return rightAngles == 0 && area == 0;
    if (std::ranges::count(WholeDegrees(InnerAngles(outline)), 90) < rightAngles) return false;
    // Half a square of tolerance: with squares of 0.1 and a task of 6, areas between 0.055 and
    // 0.065 pass.
    return area == 0 || std::abs(AreaOf(outline) / (squareSize * squareSize) - float(area)) < 0.5f;
}

void PolygonTasks::StartAgain() {
    solved = 0;
    if (builder) builder->StartAgain();
    Ask();
}

void PolygonTasks::Ask() {
    isPraising = false;
    since = 0;
    const bool hasMore = solved < int(tasks.size());
    if (praise) praise->SetActive(false);
    if (words) words->SetText(QelTranslator::GetTerm(termFile, hasMore ? tasks[size_t(solved)].termID : "allDone"));
    // The last number stays when all is solved: 5/5, not 6/5.
    if (count) count->SetText(Concat(std::min(solved + 1, int(tasks.size())), "/", tasks.size()));
}

void PolygonTasks::OnUpdate() {
    if (!builder || !builder->Current() || solved >= int(tasks.size())) return;
    since += FrameTime();
    if (isPraising) {
        if (since < praiseTime) return;
        ++solved;
        return Ask();
    }
    std::vector<Vec3> now = builder->Current()->Corners();
    // Any move of a corner starts the wait anew, so a figure that fits only in passing while it is
    // changed doesn't count.
    if (now != outline) since = 0;
    outline = std::move(now);
    if (since < patience || !tasks[size_t(solved)].IsFulfilledBy(outline, squareSize)) return;
    isPraising = true;
    since = 0;
    if (praise) praise->SetActive(true);
}
