/*
 * Declares functions that can serve as the start of a chain or as a bridge to other functions.
 * Each answers Calcular with a number or an error. Several also offer a parameter for controls and
 * a text that tells when their values may have changed. Sums and products share one walk through
 * their list and differ only in the starting number and the way two values are joined.
 */
#pragma once
#include <vector>

#include "simulations/math/function_graph/function.h"

class Fnc_FConstante : public Fnc_Funcao {
public:
    float valor = 0;

    using Fnc_Funcao::Calcular;
    FunctionValue Calcular(float) override { return valor; }
    std::string CodigoDeModificacao() override { return ChangeCode(valor); }
    void MudarParametro(float to, const std::string&) override { valor = to; }
    float PegarParametro(const std::string&) override { return valor; }
};

class Fnc_FLog : public Fnc_Funcao {
public:
    float baseLog = 2;

    using Fnc_Funcao::Calcular;
    // Where there is no logarithm the number isn't finite but no error is set, as at x = 0;
    // PegarValor is what turns that into a missing value.
    FunctionValue Calcular(float x) override { return Logarithm(x, baseLog); }
    std::string CodigoDeModificacao() override { return ChangeCode(baseLog); }
};

// constante + coeficiente * f(x ^ expoenteParametro) ^ expoenteFuncao
class Fnc_FTrigonometrico : public Fnc_Funcao {
public:
    int expoenteFuncao = 1, expoenteParametro = 1;
    float coeficiente = 1, constante = 0;
    FuncaoTrigonometricas funcaoAlvo = FuncaoTrigonometricas::Cos;

    using Fnc_Funcao::Calcular;
    FunctionValue Calcular(float x) override;
    std::string CodigoDeModificacao() override;
};

// Functions joined into one. Places of the list that are not set don't count.
class FunctionList : public Fnc_Funcao {
public:
    std::vector<Ref<Fnc_Funcao>> funcoes;

    FunctionValue Calcular(float x) override;
    FunctionValue Calcular(float x, float y) override;
    std::string CodigoDeModificacao() override;

protected:
    // Has to leave the first value unchanged when joined with it, or a list of one function would
    // differ from that function.
    virtual float Start() const = 0;
    virtual float Join(float a, float b) const = 0;

private:
    // Defined in the source file, which is enough because only the two forms of Calcular there use
    // it.
    template <class Ask>
    FunctionValue JoinAll(Ask ask);
};

class Fnc_FSomatorio : public FunctionList {
    // Values 2 and 3 give 0 + 2 + 3 = 5.
    float Start() const override { return 0; }
    float Join(float a, float b) const override { return a + b; }
};

class Fnc_FProdutorio : public FunctionList {
    // Starting at 0 would make each product 0; from 1, the values 2 and 3 give 6.
    float Start() const override { return 1; }
    float Join(float a, float b) const override { return a * b; }
};

// Another function held at one argument.
class Fnc_FEvalConstante : public Fnc_Funcao {
public:
    Ref<Fnc_Funcao> funcaoAlvo;
    float valorAlvo = 0;

    using Fnc_Funcao::Calcular;
    FunctionValue Calcular(float) override;
    // Moves the place where the target is asked; the target's own parameters stay as they are.
    void MudarParametro(float to, const std::string&) override { valorAlvo = to; }
    float PegarParametro(const std::string&) override { return valorAlvo; }
};

// A parameter of another function.
class Fnc_FMarcadorDeParametro : public Fnc_Funcao {
public:
    Ref<Fnc_Funcao> funcaoAlvo;
    std::string parametro;

    using Fnc_Funcao::Calcular;
    FunctionValue Calcular(float) override;
    // The value is read from the target, so the target's code tells when it may have changed.
    std::string CodigoDeModificacao() override { return funcaoAlvo ? funcaoAlvo->CodigoDeModificacao() : std::string(); }
};

// 0 where the parameters of both pairs are equal, or those of both are opposite; else 1.
class Fnc_VerificarParametrosEspelhos : public Fnc_Funcao {
public:
    Ref<Fnc_Funcao> funcaoA1, funcaoA2, funcaoB1, funcaoB2;
    // The difference, or the sum for opposites, must be below this, not equal to it.
    float epsilon = 0.001f;

    using Fnc_Funcao::Calcular;
    FunctionValue Calcular(float) override;
};
