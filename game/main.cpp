#include "base/app/IApplication.h"
#include "game/MyConfig.h"
#include "game/TestCard.h"
#include "game/demo/Demo.h"
#include "host/Assets.h"

#include <algorithm>
#include <string_view>

int main(int argc, char** argv) {
    char** const end = argv + argc;
    if (std::remove(argv, end, std::string_view("--card")) != end) return game::RunTestCard(argc - 1, argv);
    game::MyConfig::Create<game::MyConfig>();
    return tarvex::RunApplication(argc, argv, [] {
        host::assets::Require("Data/xls");
        return game::demo::MakeApplication();
    });
}
