#pragma once

// Grows with every change that could be seen in the interface. Nothing is drawn anew while it stays.
inline unsigned& InterfaceChangeCount() {
    static unsigned count = 1;
    return count;
}
inline void InterfaceChanged() { ++InterfaceChangeCount(); }
