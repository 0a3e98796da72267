/*
 * Evaluates sums of power terms, polynomials derived from another one, and exponentials. They
 * share the calculation of a single term, which returns either a number or an error, and errors
 * are passed up to the caller. Each function also describes its parameters as text, by which a
 * change can be noticed. The derived polynomial refreshes its result before it calculates or
 * describes itself.
 */
#include "simulations/math/function_graph/polynomial.h"

#include <cmath>

REGISTER_RECORD(TermoPolinomio, FIELD(coeficiente), FIELD(expoente));
REGISTER_COMPONENT(Fnc_FPolinomio, BASE(Fnc_Funcao), FIELD(termos), FIELD(moduloExpoenteNaoInteiro), FIELD(permitirVazio), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_FModificadorPolinomio, BASE(Fnc_Funcao), FIELD(termosDeModificacao), FIELD(polinomioAlvo), FIELD(polinomioFinal),
                   METHOD(Atualizar), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_FExponencial, BASE(Fnc_Funcao), FIELD(exponenciado), FIELD(coeficiente), FIELD(constante), FIELD(expoente),
                   FIELD(basePolinomio), FIELD(modular), OPEN_TO_CONTENT);

FunctionValue TermoPolinomio::Calcular(float x, bool modular) const {
    // Zero and NaN count as not positive here, and whole exponents pass for any x: -2 to the power
    // 3 is -8. For x = -4 and exponent 0.5 there is no value, or with modular the root of 4, which
    // is 2.
    if (!(x > 0) && expoente != std::trunc(expoente)) {
        if (!modular) return FunctionValue::None("Valor nao real");
        x = std::abs(x);
    }
    return std::pow(x, expoente) * coeficiente;
}

// ---- the polynomial ----

FunctionValue Fnc_FPolinomio::Calcular(float x) {
    // With permitirVazio an empty polynomial is 0 everywhere.
    if (termos.empty() && !permitirVazio) return FunctionValue::None("PolinomioVazio");
    float sum = 0;
    for (const TermoPolinomio& termo : termos) {
        const FunctionValue value = termo.Calcular(x, moduloExpoenteNaoInteiro);
        // One term without a value leaves the whole sum without one.
        if (value.error) return value;
        sum += value.number;
    }
    return sum;
}

std::string Fnc_FPolinomio::CodigoDeModificacao() {
    std::string code = moduloExpoenteNaoInteiro ? "True" : "False";
    for (const TermoPolinomio& termo : termos) code += ' ' + termo.CodigoDeModificacao();
    return code;
}

// Reads codes such as "0:coeficiente": the term's index from 0, then the field's name in any case.
// Unknown names and indexes give null. The pointer leads into termos and must not be kept while
// that list may grow.
float* Fnc_FPolinomio::Find(const std::string& codigo) {
    const auto pieces = Split(codigo, ':');
    const auto number = ParseInt(pieces[0]);
    if (pieces.size() < 2 || !number || !Has(*number)) return nullptr;
    const std::string name = ToLowerAscii(pieces[1]);
    TermoPolinomio& termo = termos[size_t(*number)];
    return name == "coeficiente" ? &termo.coeficiente : name == "expoente" ? &termo.expoente : nullptr;
}

void Fnc_FPolinomio::MudarParametro(float valor, const std::string& codigo) {
    // An unknown code is ignored here and reads as 0 in PegarParametro, so 0 does not prove that
    // the parameter exists.
    if (float* number = Find(codigo)) *number = valor;
}

float Fnc_FPolinomio::PegarParametro(const std::string& codigo) {
    const float* number = Find(codigo);
    return number ? *number : 0;
}

void Fnc_FPolinomio::ModificarTermo(int termo, float coeficiente, float expoente, bool usarExpoente) {
    if (!Has(termo)) return;
    termos[size_t(termo)].coeficiente = coeficiente;
    if (usarExpoente) termos[size_t(termo)].expoente = expoente;
}

// ---- one made from another ----

void Fnc_FModificadorPolinomio::OnStart() {
    // A polynomial assigned in the scene is kept and written to; otherwise one is added to this
    // object.
    if (!polinomioFinal) polinomioFinal = Add<Fnc_FPolinomio>();
}

void Fnc_FModificadorPolinomio::Atualizar() {
    if (!polinomioAlvo || !polinomioFinal) return;
    // Terms are paired by index, and those without a partner are left out.
    const size_t count = std::min(polinomioAlvo->termos.size(), termosDeModificacao.size());
    auto& made = polinomioFinal->termos;
    if (made.size() < count) made.resize(count);
    for (size_t i = 0; i < count; ++i) {
        // Coefficients are multiplied, but the exponent comes from the modification alone: 3 with
        // exponent 2, modified by 2 with exponent 5, becomes 6 with exponent 5.
        made[i] = {polinomioAlvo->termos[i].coeficiente * termosDeModificacao[i].coeficiente, termosDeModificacao[i].expoente};
    }
}

FunctionValue Fnc_FModificadorPolinomio::Calcular(float x) {
    Atualizar();
    return polinomioFinal ? polinomioFinal->Calcular(x) : FunctionValue::None("PolinomioVazio");
}

std::string Fnc_FModificadorPolinomio::CodigoDeModificacao() {
    // Without this a change in the source or in the modifying terms would be missing from the
    // text.
    Atualizar();
    return polinomioFinal ? polinomioFinal->CodigoDeModificacao() : std::string();
}

// ---- the exponential ----

FunctionValue Fnc_FExponencial::Calcular(float x) {
    const FunctionValue power = expoente.Calcular(x, modular);
    if (power.error) return power;
    // The value of the exponent term becomes the exponent of exponenciado. With base 2, exponent
    // x, factor 3 and constante 1, x = 3 gives 3 * 8 + 1 = 25. A negative base with a fractional
    // exponent has no value unless modular is set.
    const FunctionValue raised = TermoPolinomio{basePolinomio.coeficiente, power.number}.Calcular(exponenciado, modular);
    return raised.Then([this](float value) { return value + constante; });
}

std::string Fnc_FExponencial::CodigoDeModificacao() {
    return ChangeCode(exponenciado, coeficiente, constante, expoente.CodigoDeModificacao());
}
