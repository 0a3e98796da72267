/*
 * Hands out the program's one closing callback, made on first use.
 */
#include "foundation/screens/window_closing.h"

Callback<>& InsteadOfClosing() {
    static Callback<> callback;
    return callback;
}
