/*
 * Passes a value on to the chosen parameter of a function, rounded first unless truncar is
 * negative; without a function nothing happens.
 */
#include "simulations/math/function_graph/parameter_changer.h"

#include "simulations/math/function_graph/rounding.h"

REGISTER_COMPONENT(Fnc_MudarParametro, FIELD(funcaoAlvo), FIELD(parametro), FIELD(truncar), METHOD(MudarParametro), OPEN_TO_CONTENT);

void Fnc_MudarParametro::MudarParametro(float valor) {
    if (funcaoAlvo) funcaoAlvo->MudarParametro(truncar < 0 ? valor : RoundTo(valor, truncar), parametro);
}
