/*
 * Gives a test the game's packed tables, freshly loaded, without starting a game.
 */
#pragma once

#include "base/io/AssetReader.h"
#include "base/io/JarInflater.h"
#include "game/data/Data.h"
#include "tests/support/PackedContent.h"
#include "tests/support/PrintText.h"

#include <gmock/gmock.h>

namespace game {

/// The game's own tables, and nothing else of it.
class TablesTest : public testing::Test {
  protected:
    TablesTest() {
        tarvex::AssetReader::SetSecurity(true);
        Data::LoadAll(tarvex::JarInflater(tarvex::AssetReader::GetData(u"xls.dat")));
    }
    ~TablesTest() override { tarvex::AssetReader::SetSecurity(false); }

    // As a member it is built before the constructor's body, so the content is open when GetData
    // reads xls.dat.
    support::OpenContent content_;
};

}  // namespace game
