#pragma once
#include <string>

// As people round: halves go away from zero, and nothing is "-0".
float RoundTo(float value, int decimals);
std::string FixedNumber(float value, int decimals);
