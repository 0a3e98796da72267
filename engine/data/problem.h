#pragma once
#include <string>
#include <string_view>
#include <vector>

// What is wrong in a file that people write, in words its author understands.
struct DataProblem {
    std::string file;
    int line = 0;
    std::string text;

    std::string ToText() const;  // "scenes/Start.xml:12: ..."
};

void ReportProblem(const std::string& file, int line, const std::string& text);  // an error in the log

// While it lives, problems are collected instead of logged, and names of methods are looked at, too.
class ProblemList {
public:
    ProblemList();
    ~ProblemList();
    ProblemList(const ProblemList&) = delete;
    ProblemList& operator=(const ProblemList&) = delete;

    std::vector<DataProblem> problems;

private:
    ProblemList* outer_;
};
bool IsCheckingData();
