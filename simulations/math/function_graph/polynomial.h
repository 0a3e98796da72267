#pragma once
#include <vector>

#include "simulations/math/function_graph/function.h"

// coeficiente * x ^ expoente
struct TermoPolinomio {
    float coeficiente = 0, expoente = 0;

    FunctionValue Calcular(float x, bool modular) const;  // modular: where the power needs it, of x without its sign
    std::string CodigoDeModificacao() const { return ChangeCode(coeficiente, expoente); }
};

// A sum of terms. Controls name its numbers as "0:coeficiente" or "1:expoente".
class Fnc_FPolinomio : public Fnc_Funcao {
public:
    std::vector<TermoPolinomio> termos;
    bool moduloExpoenteNaoInteiro = false;
    bool permitirVazio = true;  // without terms it is 0; else it has no value

    using Fnc_Funcao::Calcular;
    FunctionValue Calcular(float x) override;
    std::string CodigoDeModificacao() override;
    void MudarParametro(float valor, const std::string& codigo) override;
    float PegarParametro(const std::string& codigo) override;

    // Numbers of terms that don't exist are ignored, and read as 0.
    void ModificarTermo(int termo, float coeficiente) { ModificarTermo(termo, coeficiente, 0, false); }
    void ModificarTermo(int termo, float coeficiente, float expoente) { ModificarTermo(termo, coeficiente, expoente, true); }
    void ModificarTermo(int termo, float coeficiente, float expoente, bool usarExpoente);
    float Coeficiente(int termo) const { return Has(termo) ? termos[size_t(termo)].coeficiente : 0; }
    float Expoente(int termo) const { return Has(termo) ? termos[size_t(termo)].expoente : 0; }

private:
    bool Has(int termo) const { return termo >= 0 && termo < int(termos.size()); }
    float* Find(const std::string& codigo);
};

// Makes one polynomial from another, term by term: such as its derivative.
class Fnc_FModificadorPolinomio : public Fnc_Funcao {
public:
    std::vector<TermoPolinomio> termosDeModificacao;  // a factor, and the new exponent
    Ref<Fnc_FPolinomio> polinomioAlvo;
    Ref<Fnc_FPolinomio> polinomioFinal;  // none: an own one, made at the start

    void Atualizar();
    using Fnc_Funcao::Calcular;
    FunctionValue Calcular(float x) override;
    std::string CodigoDeModificacao() override;

    void OnStart() override;
};

// coeficiente * exponenciado ^ (the exponent's term at x) + constante
class Fnc_FExponencial : public Fnc_Funcao {
public:
    float exponenciado = 1;
    float coeficiente = 1, constante = 0;  // the first counts as it is at the start
    TermoPolinomio expoente, basePolinomio;
    bool modular = false;

    using Fnc_Funcao::Calcular;
    FunctionValue Calcular(float x) override;
    std::string CodigoDeModificacao() override;

    void OnStart() override { basePolinomio.coeficiente = coeficiente; }
};
