/*
 * Holds the tables for an on-screen game pad, the texture pieces and the components that refer to
 * them by index, and passes touches on to the game view. Both tables are built by lambdas at
 * compile time, so they are ready before any code runs.
 */
#include "game/formkit/FormEditorGamePad.h"

#include "framework/world/surfaces/TfGameView.h"

namespace MyFormEditor {

constinit const decltype(FormEditorGamePad::TEXTURES) FormEditorGamePad::TEXTURES = [] {
    std::array<Texture, TEX_BATTERY_CHARGE + 1> all{{
        {0, 0, 0, 0, 0, 320, 160},    {1, 0, 0, 0, 0, 320, 65},     {1, 0, 0, 0, 67, 320, 50},
        {1, 0, 0, 0, 118, 320, 90},   {0, 0, 0, 1, 161, 73, 37},    {0, -5, -7, 75, 161, 81, 47},
        {0, -1, 1, 237, 161, 73, 34}, {0, 0, 0, 0, 198, 38, 20},    {0, -5, -2, 320, 230, 41, 22},
        {0, -1, 0, 237, 196, 37, 17}, {0, 0, 0, 322, 1, 109, 57},   {0, 0, 0, 322, 59, 109, 57},
        {0, 0, 0, 322, 117, 56, 109}, {0, 0, 0, 379, 117, 56, 109}, {0, 0, 0, 157, 161, 78, 78},
        {0, 0, 0, 432, 13, 21, 19},   {0, 0, 0, 454, 13, 20, 19},   {0, 0, 0, 432, 0, 52, 12},
        {0, 0, 0, 432, 53, 52, 12},   {0, 0, 0, 432, 65, 22, 12},   {0, 0, 0, 453, 65, 22, 12},
        {1, -1, 0, 320, 0, 85, 46},   {1, 1, 0, 320, 46, 85, 46},   {2, 0, 0, 106, 1, 10, 5},
        {2, 0, 0, 106, 7, 10, 5},
    }};
    // Overwrites the eleven entries from TEX_0 on, 10 apart: i = 3 starts at 32. The colon is 3
    // wide instead of 8.
    for (int i = 0; i <= 10; ++i)
        all[TEX_0 + i] = {2, 0, 0, 2 + 10 * i, 1, TEX_0 + i == TEX_COLON ? 3 : 8, 10};
    // Five to a row: i = 6 gives column 1 of row 1, at 21 and 27.
    for (int i = 0; TEX_BATTERY0 + i <= TEX_BATTERY_CHARGE; ++i)
        all[TEX_BATTERY0 + i] = {2, 0, 0, 21 * (i % 5), 15 + 12 * (i / 5), 21, 11};
    return all;
}();

constinit const decltype(FormEditorGamePad::COMPONENTS) FormEditorGamePad::COMPONENTS = [] {
    std::array<Component, MAX> all{};
    // Fills every entry first; components not named below keep these values, so this must precede
    // the assignments.
    all.fill({1, 1, 0, 0, TEX_SBUTTON, TEX_SBUTTON_L, TEX_SBUTTON_H});
    all[SOFT1] = all[SOFT3] = all[WEB] = {10, -7, 10, 10, TEX_BUTTON, TEX_BUTTON_L, TEX_BUTTON_H};
    all[SOFT2] = all[SOFT4] = {-6, 10, 10, 10, TEX_BUTTON, TEX_BUTTON_L, TEX_BUTTON_H};
    all[SOFTM] = {10, 10, 10, 10, TEX_BUTTON, TEX_BUTTON_L, TEX_BUTTON_H};
    // The direction entries and SELECT use their _L texture twice and have -1 in place of an _H
    // one.
    all[UP] = {25, 29, 0, -9, TEX_UP_L, TEX_UP_L, -1};
    all[DOWN] = {27, 27, -5, 20, TEX_DOWN_L, TEX_DOWN_L, -1};
    all[LEFT] = {30, -8, 27, 27, TEX_LEFT_L, TEX_LEFT_L, -1};
    all[RIGHT] = {-7, 30, 25, 26, TEX_RIGHT_L, TEX_RIGHT_L, -1};
    all[SELECT] = {-16, -15, -16, -15, TEX_SELECT_L, TEX_SELECT_L, -1};
    return all;
}();

void FormEditorGamePad::AddTouch(Graphics& g, float x, float y, int id, int value) {
    // The id moves in front of the coordinates here.
    tarvex::framework::TfGameView::AddTouch(&g, id, x, y, nullptr, 0, value);
}

}  // namespace MyFormEditor
