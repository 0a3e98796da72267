/*
 * Tells how the electrons of an atom are spread over its shells: a table of exceptions is asked
 * first, and any other number goes on to the filling rule of ElectroPool.
 */
#include "simulations/science/chemistry/electron_shells.h"

#include <map>

#include "engine/core/text.h"
#include "simulations/science/chemistry/electron_pool.h"

std::vector<int> ShellsInNature(int atomicNumber) {
    // Those that don't follow the rule: mostly, a half or wholly filled sublevel takes an electron from the next shell.
    static const std::map<int, std::vector<int>> exceptions = {
        {24, {2, 8, 13, 1}},           {29, {2, 8, 18, 1}},           {41, {2, 8, 18, 12, 1}},         {42, {2, 8, 18, 13, 1}},
        {44, {2, 8, 18, 15, 1}},       {45, {2, 8, 18, 16, 1}},       {46, {2, 8, 18, 18}},            {47, {2, 8, 18, 18, 1}},
        {57, {2, 8, 18, 18, 9, 2}},    {58, {2, 8, 18, 19, 9, 2}},    {64, {2, 8, 18, 25, 9, 2}},      {78, {2, 8, 18, 32, 17, 1}},
        {79, {2, 8, 18, 32, 18, 1}},   {89, {2, 8, 18, 32, 18, 9, 2}}, {90, {2, 8, 18, 32, 18, 10, 2}}, {91, {2, 8, 18, 32, 20, 9, 2}},
        {92, {2, 8, 18, 32, 21, 9, 2}}, {93, {2, 8, 18, 32, 22, 9, 2}}, {96, {2, 8, 18, 32, 25, 9, 2}}, {103, {2, 8, 18, 32, 32, 8, 3}}};
    // Chromium, 24, is found and gives 2, 8, 13, 1, where the rule would say 2, 8, 12, 2. Iron,
    // 26, isn't, so the rule answers. The number isn't checked here: one that belongs to no
    // element goes to the rule, too.
    const auto found = exceptions.find(atomicNumber);
    return found != exceptions.end() ? found->second : ElectroPool::CorrectLines(atomicNumber);
}

std::string ShellsToText(const std::vector<int>& shells) {
    std::string text;
    // The separator goes before every number but the first, so an atom without shells gives an
    // empty text.
    for (const int electrons : shells) text += Concat(text.empty() ? "" : " · ", electrons);
    return text;
}
