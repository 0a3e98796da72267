#pragma once
#include "simulations/math/function_graph/function.h"

// Lets a slider or a button write a parameter of a function.
class Fnc_MudarParametro : public Component {
public:
    Ref<Fnc_Funcao> funcaoAlvo;
    std::string parametro;
    int truncar = -1;  // decimals that are kept; below 0: all

    void MudarParametro(float valor);
};
