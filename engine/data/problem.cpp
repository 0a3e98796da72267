/*
 * Hands each problem to the innermost living ProblemList, or to the error log if there is none;
 * lists nest through outer_, so they must end in reverse order of their making.
 */
#include "engine/data/problem.h"

#include "engine/core/log.h"

static ProblemList* list;

ProblemList::ProblemList() : outer_(list) { list = this; }
ProblemList::~ProblemList() { list = outer_; }
bool IsCheckingData() { return list; }

std::string DataProblem::ToText() const { return line > 0 ? Concat(file, ":", line, ": ", text) : Concat(file, ": ", text); }

void ReportProblem(const std::string& file, int line, const std::string& text) {
    DataProblem problem{file, line, text};
    if (list) {
        list->problems.push_back(std::move(problem));
    } else {
        LogError(problem.ToText());
    }
}
