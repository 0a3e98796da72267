#pragma once
#include <string>

#include "engine/core/component.h"

// What a function gives for an argument: a number, which need not be finite, or the reason why there is none.
// Curves ask thousands of times a frame, so a missing value is no exception.
struct FunctionValue {
    float number = 0;
    const char* error = nullptr;

    FunctionValue(float number) : number(number) {}
    static FunctionValue None(const char* why);

    template <class Outer>
    FunctionValue Then(Outer outer) const { return error ? *this : FunctionValue(outer(number)); }
};

// A function of one number, as a part of a scene: curves, points and displays name it and ask it for values.
class Fnc_Funcao : public Component {
public:
    bool ativa = true;  // off: it has no values

    virtual FunctionValue Calcular(float x) { return x; }
    virtual FunctionValue Calcular(float x, float /*y*/) { return Calcular(x); }
    // Another text whenever its values may have changed. Without an own one it changes in every frame.
    virtual std::string CodigoDeModificacao();
    virtual void MudarParametro(float /*valor*/, const std::string& /*codigo*/) {}
    virtual float PegarParametro(const std::string& /*codigo*/) { return 0; }

    bool PegarValor(float x, float& y);  // false where there is no finite value
};

enum class FuncaoTrigonometricas { Cos, Sen, Tan, ArcCos, ArcSen, ArcTan };
ENUM_NAMES(FuncaoTrigonometricas, Cos, Sen, Tan, ArcCos, ArcSen, ArcTan)

float Trigonometric(FuncaoTrigonometricas function, float x);  // radians
float Logarithm(float x, float base);                          // not finite where there is none

// What change codes are made of. The separator keeps 1, 12 apart from 11, 2.
template <class First, class... Rest>
std::string ChangeCode(const First& first, const Rest&... rest) {
    std::string code = Concat(first);
    ((code += ' ', code += Concat(rest)), ...);
    return code;
}
