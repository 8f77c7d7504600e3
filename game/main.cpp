#include "base/app/IApplication.h"
#include "framework/core/TfMain.h"
#include "game/shell/MyConfig.h"

int main(int argc, char** argv) {
    game::MyConfig::Create<game::MyConfig>();
    return tarvex::RunApplication(argc, argv,
                                  [] { return std::make_unique<tarvex::framework::TfMain>([] {}); });
}
