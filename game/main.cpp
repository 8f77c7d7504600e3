/*
 * Runs the application that game::MakeApplication makes and returns its result as the exit code.
 */
#include "base/app/IApplication.h"
#include "game/app/Application.h"

int main(int argc, char** argv) {
    return tarvex::RunApplication(argc, argv, &game::MakeApplication);
}
