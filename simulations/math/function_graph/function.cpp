/*
 * Holds the shared ground of the functions: values that may be missing, the check that makes them
 * usable for drawing, and the mathematics that several classes need.
 */
#include "simulations/math/function_graph/function.h"

#include <cmath>
#include <limits>

REGISTER_COMPONENT(Fnc_Funcao, FIELD(ativa), OPEN_TO_CONTENT);

FunctionValue FunctionValue::None(const char* why) {
    // NaN makes the number useless even to a caller that doesn't look at the error.
    FunctionValue value(std::numeric_limits<float>::quiet_NaN());
    value.error = why;
    return value;
}

std::string Fnc_Funcao::CodigoDeModificacao() { return Concat(TheClock().time); }

bool Fnc_Funcao::PegarValor(float x, float& y) {
    if (!ativa) return false;
    const FunctionValue value = Calcular(x);
    if (value.error) return false;
    // An infinite value is still written to y, while an error or a function that is off leaves y
    // untouched.
    y = value.number;
    return std::isfinite(y);
}

float Trigonometric(FuncaoTrigonometricas function, float x) {
    switch (function) {
        case FuncaoTrigonometricas::Cos:
            return std::cos(x);
        case FuncaoTrigonometricas::Sen:
            return std::sin(x);
        case FuncaoTrigonometricas::Tan:
            return std::tan(x);
        case FuncaoTrigonometricas::ArcCos:
            return std::acos(x);
        case FuncaoTrigonometricas::ArcSen:
            return std::asin(x);
        case FuncaoTrigonometricas::ArcTan:
            return std::atan(x);
    }
    return 0;
}

float Logarithm(float x, float base) {
    const bool isFlat = base == 0 || base == std::numeric_limits<float>::infinity();
    // Base 1 would divide by zero. With base 0 or infinity the quotient would be 0 for each
    // positive finite x, which is right only at x = 1.
    if (std::isnan(x) || std::isnan(base) || base == 1 || (isFlat && x != 1)) return std::numeric_limits<float>::quiet_NaN();
    return float(std::log(double(x)) / std::log(double(base)));
}
