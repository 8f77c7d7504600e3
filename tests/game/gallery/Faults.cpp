// What the gallery relies on: that its record notices each kind of fault, and that texts are made once.
#include "base/text/TranslateCache.h"
#include "game/screens/base/Screen.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {

/// Every kind of text, each with the same word, and pictures.
struct Poster : SubFormEx {
    struct Row {
        int number = 0;
    };
    Poster();
    // Leaves a clip on the stack on purpose when pushes_ is set, so that the record has an
    // unmatched push to report. The layout calls it through the window's Draw.
    virtual void OnDrawHook(const OnDrawData& data) {
        if (pushes_) data.g_.PushClip();
    }

    // One word for each of the label, the text box and the balloon, bound by index in the table,
    // so that a fault can be put into one kind of text at a time.
    std::array<Text, 3> words_{u"はい", u"はい", u"はい"};
    int image_ = static_cast<int>(Res::RESICON_IMG::CHECK_01),
        sheet_ = static_cast<int>(Res::RESICON_SEB::ITEM_ICON);
    bool pushes_ = false;
    std::vector<Row> rows_;
};

}  // namespace game::gallery

namespace game::layout::poster {

using S = gallery::Poster;
// More texts than the cache of layouts holds by itself
constexpr ListStyle kCells{.columns = 5, .rows = 6, .cellW = 40, .cellH = 12, .items = Rows<&S::rows_>};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 236, 236}, Kit::WINDOW_BASE, u"メッセージ").Draw(Call<&S::OnDrawHook>),
    Label(4, {3, LT, 100, 40}, u"(<0>)").Args(Var<&S::words_, 0>),
    TextBox(5, {3, LT, 10, 50, 200, 30}, u"<pic=money><0>").Args(Var<&S::words_, 1>).Outline(kWhite),
    Balloon(6, {3, LT, 100, 110}, u"(<0>)").Args(Var<&S::words_, 2>),
    Image(7, {3, LT, 10, 120, 16, 16}, Icon::CHECK_01).Pic(Var<&S::image_>),
    Sprite(8, {3, LT, 40, 120, 14, 14}, IconSeb::ITEM_ICON).Sheet(Var<&S::sheet_>),
    List(9, {3, LT, 10, 150}, kCells),
      TextBox(10, {9, LT, 0, 0, 40, 12}, u"x<0>").Args(Var<&S::Row::number>),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"Poster", .elements = kElements});

}  // namespace game::layout::poster

namespace game::gallery {

// Thirty rows fill the 5 by 6 cells of the list, and their numbers make thirty different texts, x0
// to x29.
Poster::Poster() : SubFormEx(layout::poster::kLayout) {
    for (int i = 0; i < 30; ++i)
        rows_.push_back({i});
}

namespace {

class Posters : public testing::Test {
  protected:
    Posters() {
        game_.NewQuietGame();
        poster_ = screen_.Open<Poster>();
        game_.Frames(20);
    }
    /// Of the poster with this variable changed.
    template <class T>
    std::set<std::string> FaultsWith(T& variable, std::type_identity_t<T> value) {
        // The type comes from the variable alone, as type_identity_t keeps the value out of the
        // deduction; a literal such as u"<1>" is thus converted to Text. The object lives until
        // the faults have been taken.
        const Temporarily changed(variable, value);
        game_.Frames(2);
        return screen_.record.TakeFaults();
    }

    // English, because a Japanese word without a translation is only a fault in a translated game.
    // It is declared before the screen driver, which is built on it.
    support::Game game_{{.english = true}};
    support::ScreenDriver screen_{game_};
    Ref<Poster> poster_;
};

TEST_F(Posters, EachFaultIsNoticed) {
    // ElementsAre with one matcher asks for exactly one fault, so a change that sets off a second
    // kind fails too.
    const auto tells = [](const char* what) { return testing::ElementsAre(testing::HasSubstr(what)); };
    // The untouched poster must be free of faults, or those of its opening would be mixed with the
    // first one provoked below.
    EXPECT_THAT(screen_.record.TakeFaults(), testing::IsEmpty());
    for (Text& word : poster_->words_) {
        SCOPED_TRACE(&word - poster_->words_.data());
        EXPECT_THAT(FaultsWith(word, u"<1>"), tells("placeholder"));
        EXPECT_THAT(FaultsWith(word, u"ぬぬ"), tells("not translated"));
        EXPECT_THAT(FaultsWith(word, u"1234"), tells("commas"));
    }
    EXPECT_THAT(FaultsWith(poster_->image_, 9999), tells("missing image"));
    EXPECT_THAT(FaultsWith(poster_->sheet_, 9999), tells("missing sheet"));
    // Contains, unlike the matcher above, lets other faults stand beside this one.
    EXPECT_THAT(FaultsWith(poster_->pushes_, true), testing::Contains(testing::HasSubstr("pop")));
}

TEST_F(Posters, OnlyATextThatChangesIsTranslatedAndLaidOutAgain) {
    const int translations = Language::TranslateCache::GetMadeCount();
    // Empties the record of what was laid out while the poster opened, so that the next check sees
    // just the 50 frames.
    screen_.record.TakeLaidOut();
    game_.Frames(50);
    EXPECT_EQ(Language::TranslateCache::GetMadeCount(), translations);
    EXPECT_THAT(screen_.record.TakeLaidOut(), testing::IsEmpty());

    poster_->words_[1] = u"いいえ";
    game_.Frames();
    EXPECT_GT(Language::TranslateCache::GetMadeCount(), translations);
    // Exactly one: the changed text is laid out again, while the other words and the thirty cells
    // are left as they were.
    EXPECT_THAT(screen_.record.TakeLaidOut(), testing::SizeIs(1));
}

}  // namespace
}  // namespace game::gallery
