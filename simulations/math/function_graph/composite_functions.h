/*
 * Builds functions out of others by passing an inner result through one more formula. The base
 * class does the asking and the chaining, so a concrete class mainly supplies its formula. Those
 * with a single number share a base that reads, writes and reports it through a reference to their
 * own field. An inner function may be a composite too, which makes longer chains possible.
 */
#pragma once
#include "simulations/math/function_graph/function.h"

// Does something with the value of another function, or with x where it has none: f(g(x)).
class Fnc_FuncaoComposta : public Fnc_Funcao {
public:
    Ref<Fnc_Funcao> funcaoBase;

    virtual float CalcularComposta(float x) { return x; }
    virtual float CalcularComposta(float x, float /*y*/) { return x; }
    std::string CodigoDeFuncao() const { return funcaoBase ? funcaoBase->CodigoDeModificacao() : std::string(); }

    FunctionValue Calcular(float x) override;
    FunctionValue Calcular(float x, float y) override;
};

// One that has a single number, which every code names.
class CompositeWithNumber : public Fnc_FuncaoComposta {
public:
    using Fnc_FuncaoComposta::CalcularComposta;
    // The inner code goes in as well, so a change further down the chain shows here too.
    std::string CodigoDeModificacao() override { return ChangeCode(number_, CodigoDeFuncao()); }
    void MudarParametro(float valor, const std::string&) override { number_ = valor; }
    float PegarParametro(const std::string&) override { return number_; }

protected:
    // The base is built before the field it refers to, so here the reference may only be bound,
    // not read.
    explicit CompositeWithNumber(float& number) : number_(number) {}

private:
    float& number_;
};

class Fnc_FCProduto : public CompositeWithNumber {
public:
    Fnc_FCProduto() : CompositeWithNumber(coeficiente) {}

    float coeficiente = 1;
    float CalcularComposta(float x) override { return coeficiente * x; }
};

class Fnc_FCExpoente : public CompositeWithNumber {
public:
    Fnc_FCExpoente() : CompositeWithNumber(expoente) {}

    float expoente = 1;
    float CalcularComposta(float x) override;
};

class Fnc_FCExponencial : public CompositeWithNumber {
public:
    Fnc_FCExponencial() : CompositeWithNumber(exponenciado) {}

    float exponenciado = 2;
    float CalcularComposta(float x) override;
};

class Fnc_FCLog : public CompositeWithNumber {
public:
    Fnc_FCLog() : CompositeWithNumber(baseLog) {}

    // Base 0 has a logarithm only at x = 1, so a base must be set before there is a curve.
    float baseLog = 0;
    float CalcularComposta(float x) override { return Logarithm(x, baseLog); }
};

class Fnc_FCModulo : public Fnc_FuncaoComposta {
public:
    using Fnc_FuncaoComposta::CalcularComposta;
    float CalcularComposta(float x) override;
};

// 1 between two bounds, else 0.
class Fnc_FCStep : public Fnc_FuncaoComposta {
public:
    float min = 0, max = 0;

    using Fnc_FuncaoComposta::CalcularComposta;
    // The bounds themselves are outside: from 0 to 1, x = 0 gives 0 and 0.5 gives 1. Equal bounds
    // give 0 everywhere.
    float CalcularComposta(float x) override { return min < x && x < max ? 1.0f : 0.0f; }
    std::string CodigoDeModificacao() override { return ChangeCode(CodigoDeFuncao(), min, max); }
};

class Fnc_FCTrigonometrico : public Fnc_FuncaoComposta {
public:
    FuncaoTrigonometricas funcaoAlvo = FuncaoTrigonometricas::Cos;

    using Fnc_FuncaoComposta::CalcularComposta;
    float CalcularComposta(float x) override { return Trigonometric(funcaoAlvo, x); }
    std::string CodigoDeModificacao() override { return ChangeCode(int(funcaoAlvo), CodigoDeFuncao()); }
    void MudarParametro(float valor, const std::string&) override;
    // The same number that MudarParametro takes, such as 2 for Tan.
    float PegarParametro(const std::string&) override { return float(int(funcaoAlvo)); }
};
