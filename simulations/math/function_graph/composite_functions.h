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
    std::string CodigoDeModificacao() override { return ChangeCode(Number(), CodigoDeFuncao()); }
    void MudarParametro(float valor, const std::string&) override { Number() = valor; }
    float PegarParametro(const std::string&) override { return Number(); }

protected:
    virtual float& Number() = 0;
};

class Fnc_FCProduto : public CompositeWithNumber {
public:
    float coeficiente = 1;

    using Fnc_FuncaoComposta::CalcularComposta;
    float CalcularComposta(float x) override { return coeficiente * x; }

protected:
    float& Number() override { return coeficiente; }
};

class Fnc_FCExpoente : public CompositeWithNumber {
public:
    float expoente = 1;

    using Fnc_FuncaoComposta::CalcularComposta;
    float CalcularComposta(float x) override;

protected:
    float& Number() override { return expoente; }
};

class Fnc_FCExponencial : public CompositeWithNumber {
public:
    float exponenciado = 2;

    using Fnc_FuncaoComposta::CalcularComposta;
    float CalcularComposta(float x) override;

protected:
    float& Number() override { return exponenciado; }
};

class Fnc_FCLog : public CompositeWithNumber {
public:
    float baseLog = 0;

    using Fnc_FuncaoComposta::CalcularComposta;
    float CalcularComposta(float x) override { return Logarithm(x, baseLog); }

protected:
    float& Number() override { return baseLog; }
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
    float PegarParametro(const std::string&) override { return float(int(funcaoAlvo)); }
};
