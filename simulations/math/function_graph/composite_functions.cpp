/*
 * Works out f(g(x)): the inner function is asked first, and its number goes through the formula of
 * the concrete class. An inner error skips that formula and comes out with its reason unchanged.
 * Without an inner function, x itself is what the formula gets.
 */
#include "simulations/math/function_graph/composite_functions.h"

#include <cmath>

REGISTER_COMPONENT(Fnc_FuncaoComposta, BASE(Fnc_Funcao), FIELD(funcaoBase), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_FCProduto, BASE(Fnc_FuncaoComposta), FIELD(coeficiente), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_FCExpoente, BASE(Fnc_FuncaoComposta), FIELD(expoente), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_FCExponencial, BASE(Fnc_FuncaoComposta), FIELD(exponenciado), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_FCLog, BASE(Fnc_FuncaoComposta), FIELD(baseLog), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_FCModulo, BASE(Fnc_FuncaoComposta), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_FCStep, BASE(Fnc_FuncaoComposta), FIELD(min), FIELD(max), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_FCTrigonometrico, BASE(Fnc_FuncaoComposta), FIELD(funcaoAlvo), OPEN_TO_CONTENT);

FunctionValue Fnc_FuncaoComposta::Calcular(float x) {
    const FunctionValue inner = funcaoBase ? funcaoBase->Calcular(x) : FunctionValue(x);
    return inner.Then([this](float value) { return CalcularComposta(value); });
}

FunctionValue Fnc_FuncaoComposta::Calcular(float x, float y) {
    // Both arguments are still there only without an inner function; with one they have become a
    // single number, which takes the one-argument formula.
    if (!funcaoBase) return CalcularComposta(x, y);
    return funcaoBase->Calcular(x, y).Then([this](float value) { return CalcularComposta(value); });
}

float Fnc_FCExpoente::CalcularComposta(float x) { return std::pow(x, expoente); }
float Fnc_FCExponencial::CalcularComposta(float x) { return std::pow(exponenciado, x); }
float Fnc_FCModulo::CalcularComposta(float x) { return std::abs(x); }

void Fnc_FCTrigonometrico::MudarParametro(float valor, const std::string&) {
    // The number is cut to a whole one, so 2.9 chooses Tan; 5.5, -1 and NaN leave the choice as it
    // was.
    if (valor >= 0 && valor <= 5) funcaoAlvo = FuncaoTrigonometricas(int(valor));
}
