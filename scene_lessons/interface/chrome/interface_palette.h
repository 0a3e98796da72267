/*
 * Offers fixed colours as shared constants, each built from red, green and blue bytes between 0
 * and 255, so that code can use a colour without asking a template for it. Being static inline
 * members, they exist once in the program, however many files include them.
 */
#pragma once
#include "engine/math/color.h"

// The named colours of the scene lessons' interface. Templates may bring the theme's instead.
struct ZorColors {
    static inline const Color Green = Color::FromBytes(9, 141, 120), LightGreen = Color::FromBytes(89, 184, 150);
    static inline const Color Red = Color::FromBytes(208, 53, 104), Purple = Color::FromBytes(146, 97, 189);
    static inline const Color DarkOrange = Color::FromBytes(233, 96, 67), Orange = Color::FromBytes(235, 147, 36);
    static inline const Color Blue = Color::FromBytes(55, 107, 153), ActiveBlue = Color::FromBytes(0, 148, 210);
    static inline const Color LightBlue = Color::FromBytes(111, 149, 182), LightGrayedBlue = Color::FromBytes(193, 202, 236);
    // Equal bytes give a neutral grey; 238 of 255 is about 93 percent of white.
    static inline const Color LightGray = Color::FromBytes(238, 238, 238);
    static inline const Color White = Color::FromBytes(255, 255, 255), Black = Color::FromBytes(0, 0, 0);
};
