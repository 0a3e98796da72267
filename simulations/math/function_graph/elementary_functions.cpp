/*
 * Works out functions that stand alone, those that join a list of others, and those that read
 * another function's value or parameters. A list asks its members one after another and stops at
 * the first error, which becomes its own result. Functions that need a target give an error with a
 * reason when it isn't set, so that callers see a missing value and not a made-up number.
 */
#include "simulations/math/function_graph/elementary_functions.h"

#include <cmath>

REGISTER_COMPONENT(Fnc_FConstante, BASE(Fnc_Funcao), FIELD(valor), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_FLog, BASE(Fnc_Funcao), FIELD(baseLog), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_FTrigonometrico, BASE(Fnc_Funcao), FIELD(expoenteFuncao), FIELD(expoenteParametro), FIELD(coeficiente),
                   FIELD(constante), FIELD(funcaoAlvo), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_FSomatorio, BASE(Fnc_Funcao), FIELD(funcoes), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_FProdutorio, BASE(Fnc_Funcao), FIELD(funcoes), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_FEvalConstante, BASE(Fnc_Funcao), FIELD(funcaoAlvo), FIELD(valorAlvo), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_FMarcadorDeParametro, BASE(Fnc_Funcao), FIELD(funcaoAlvo), FIELD(parametro), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_VerificarParametrosEspelhos, BASE(Fnc_Funcao), FIELD(funcaoA1), FIELD(funcaoA2), FIELD(funcaoB1),
                   FIELD(funcaoB2), FIELD(epsilon), OPEN_TO_CONTENT);

static constexpr const char* kNoFunction = "no function is set";

FunctionValue Fnc_FTrigonometrico::Calcular(float x) {
    // The sine of pi / 6 is 0.5, so with expoenteFuncao 2 and the other defaults the result is
    // 0.25. Both exponents are whole numbers, so a negative base still has a real power.
    const float value = Trigonometric(funcaoAlvo, std::pow(x, float(expoenteParametro)));
    return constante + coeficiente * std::pow(value, float(expoenteFuncao));
}

std::string Fnc_FTrigonometrico::CodigoDeModificacao() {
    return ChangeCode(expoenteFuncao, expoenteParametro, coeficiente, constante, int(funcaoAlvo));
}

// ---- sums and products ----

template <class Ask>
FunctionValue FunctionList::JoinAll(Ask ask) {
    // An empty list gives this value back: 0 for a sum, 1 for a product.
    float all = Start();
    for (const auto& function : funcoes) {
        if (!function) continue;
        const FunctionValue value = ask(*function);
        if (value.error) return value;
        all = Join(all, value.number);
    }
    return all;
}

FunctionValue FunctionList::Calcular(float x) {
    return JoinAll([x](Fnc_Funcao& function) { return function.Calcular(x); });
}

FunctionValue FunctionList::Calcular(float x, float y) {
    return JoinAll([x, y](Fnc_Funcao& function) { return function.Calcular(x, y); });
}

std::string FunctionList::CodigoDeModificacao() {
    std::string code;
    for (const auto& function : funcoes) {
        // The space keeps the codes of neighbours apart, for the same reason as in ChangeCode.
        if (function) code += function->CodigoDeModificacao() + ' ';
    }
    return code;
}

// ---- functions of functions ----

FunctionValue Fnc_FEvalConstante::Calcular(float) {
    // The argument is ignored, so the curve is a level line at the target's value for valorAlvo,
    // or has no values if the target has none there.
    return funcaoAlvo ? funcaoAlvo->Calcular(valorAlvo) : FunctionValue::None(kNoFunction);
}

FunctionValue Fnc_FMarcadorDeParametro::Calcular(float) {
    // The parameter arrives as a plain number; a target that doesn't override PegarParametro gives
    // 0 and no error.
    return funcaoAlvo ? funcaoAlvo->PegarParametro(parametro) : FunctionValue::None(kNoFunction);
}

FunctionValue Fnc_VerificarParametrosEspelhos::Calcular(float) {
    if (!funcaoA1 || !funcaoA2 || !funcaoB1 || !funcaoB2) return FunctionValue::None(kNoFunction);
    const float a1 = funcaoA1->PegarParametro(""), a2 = funcaoA2->PegarParametro("");
    const float b1 = funcaoB1->PegarParametro(""), b2 = funcaoB2->PegarParametro("");
    const bool areEqual = std::abs(a1 - a2) < epsilon && std::abs(b1 - b2) < epsilon;
    const bool areOpposite = std::abs(a1 + a2) < epsilon && std::abs(b1 + b2) < epsilon;
    // Pairs 2, 2 and 1, 1 are equal and 2, -2 and 1, -1 are opposite, so both cases give 0. The
    // mix 2, 2 and 1, -1 is neither and gives 1.
    return areEqual || areOpposite ? 0.0f : 1.0f;
}
